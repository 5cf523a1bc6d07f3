namespace Engine.Assets;

/// <summary>Any file, taken as its plain bytes and named with its ending.</summary>
public sealed class ByteAsset(byte[] bytes) : EngineObject
{
    public byte[] Bytes { get; } = bytes;

    [AssetReader("")]
    private static ByteAsset Read(AssetFile file) => new(file.Bytes);
}
