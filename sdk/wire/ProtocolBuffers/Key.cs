namespace Tavu.ProtocolBuffers;

public readonly struct Key(uint field, Wire wireType)
{
    public uint Field { get; } = field;

    public Wire WireType { get; } = wireType;

    public override string ToString() => $"[Key: {Field}, {WireType}]";
}
