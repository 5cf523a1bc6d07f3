namespace Engine.Assets;

/// <summary>An asset taken as its plain bytes.</summary>
public sealed class ByteAsset(byte[] bytes) : EngineObject
{
    public byte[] Bytes { get; } = bytes;
}
