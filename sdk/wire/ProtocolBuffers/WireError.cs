namespace Tavu.ProtocolBuffers;

/// <summary>What reading damaged or foreign bytes fails with, whatever they are read from.</summary>
internal static class WireError
{
    public static IOException EndedTooEarly() => new("Stream ended too early");

    public static ProtocolBufferException LargerThan32Bit() => new("Got larger VarInt than 32bit unsigned");

    public static ProtocolBufferException LargerThan64Bit() => new("Got larger VarInt than 64 bit unsigned");

    public static ProtocolBufferException VarintTooLong() => new("VarInt too long, more than 10 bytes");

    public static ProtocolBufferException InvalidBoolean() => new("Invalid boolean value");

    public static ProtocolBufferException Truncated(long length, long got) => new($"Expected {length - got} got {got}");

    public static ProtocolBufferException InvalidField() =>
        new("Invalid field id: 0, something went wrong in the stream");

    public static ProtocolBufferException ReadPastLimit() => new("Read past max limit");

    public static ProtocolBufferException ReadPastPacked() => new("Read too many bytes in packed data");

    public static NotImplementedException UnknownWireType(Wire wireType) => new($"Unknown wire type: {wireType}");
}
