namespace Tavu.ProtocolBuffers;

/// <summary>One field as it stands on the wire.</summary>
public class KeyValue(Key key, byte[] value)
{
    public Key Key { get; } = key;

    public byte[] Value { get; } = value;

    public override string ToString() => $"[KeyValue: {Key.Field}, {Key.WireType}, {Value.Length} bytes]";
}
