using System.Text;

namespace Tavu.ProtocolBuffers;

/// <summary>The wire format's primitives on streams: varints, booleans, texts, byte arrays and field keys.</summary>
public static partial class ProtocolParser
{
    /// <summary>Where the serializers take their scratch streams from.</summary>
    public static MemoryStreamStack Stack = new AllocationStack();

    public static bool ReadBool(Stream stream) => ReadRequiredByte(stream) switch
    {
        0 => false,
        1 => true,
        _ => throw WireError.InvalidBoolean(),
    };

    public static void WriteBool(Stream stream, bool val) => stream.WriteByte(val ? (byte)1 : (byte)0);

    public static byte[] ReadBytes(Stream stream) => ReadBlock(stream, ReadUInt32(stream), prefix: []);

    public static void WriteBytes(Stream stream, byte[] val)
    {
        ArgumentNullException.ThrowIfNull(val);
        WriteUInt32(stream, (uint)val.Length);
        stream.Write(val);
    }

    public static string ReadString(Stream stream) => Encoding.UTF8.GetString(ReadBytes(stream));

    public static void WriteString(Stream stream, string val) => WriteBytes(stream, Encoding.UTF8.GetBytes(val));

    private static byte ReadRequiredByte(Stream stream)
    {
        int value = stream.ReadByte();
        return value >= 0 ? (byte)value : throw WireError.EndedTooEarly();
    }

    /// <summary>Reads <paramref name="length"/> bytes and returns them behind <paramref name="prefix"/>.</summary>
    /// <remarks>
    /// The length comes from outside: memory is taken only for bytes that are there, or have arrived.
    /// </remarks>
    private static byte[] ReadBlock(Stream stream, uint length, ReadOnlySpan<byte> prefix)
    {
        const int FirstChunk = 64 * 1024;

        if (length > Array.MaxLength - prefix.Length)
        {
            throw WireError.Truncated(length, 0);
        }

        int total = prefix.Length + (int)length;
        long expected = stream.CanSeek ? Math.Max(0, stream.Length - stream.Position) : FirstChunk;
        byte[] block = new byte[prefix.Length + Math.Min(length, expected)];
        prefix.CopyTo(block);
        int filled = prefix.Length;
        while (filled < total)
        {
            if (filled == block.Length)
            {
                Array.Resize(ref block, (int)Math.Min(total, FirstChunk + (2L * block.Length)));
            }

            int read = stream.Read(block, filled, block.Length - filled);
            if (read == 0)
            {
                throw WireError.Truncated(length, filled - prefix.Length);
            }

            filled += read;
        }

        return block;
    }
}
