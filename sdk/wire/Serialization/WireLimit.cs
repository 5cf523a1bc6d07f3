namespace Tavu.ProtocolBuffers;

/// <summary>Where a message ends, as a position in the data.</summary>
internal static class WireLimit
{
    /// <summary>The message ends with the data.</summary>
    public const long None = long.MaxValue;

    /// <summary>A length from outside may be anything; what overflows fails like every other wrong length.</summary>
    public static long After(long position, long length) => Math.Min(unchecked(position + length), None - 1);

    /// <summary>The last field must end exactly where the message does.</summary>
    public static void Check<TReader>(ref TReader reader, long limit)
        where TReader : struct, IWireReader, allows ref struct
    {
        if (limit != None && !reader.IsAt(limit))
        {
            throw WireError.ReadPastLimit();
        }
    }
}
