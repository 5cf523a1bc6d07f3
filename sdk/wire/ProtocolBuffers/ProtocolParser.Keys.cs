using System.Buffers;

namespace Tavu.ProtocolBuffers;

public static partial class ProtocolParser
{
    private const int LongestVarint = 10;

    public static Key ReadKey(Stream stream)
    {
        uint key = ReadUInt32(stream);
        return new Key(key >> 3, (Wire)(key & 7));
    }

    /// <summary>The key whose first byte was read already.</summary>
    public static Key ReadKey(byte firstByte, Stream stream)
    {
        uint field = (uint)(firstByte >> 3);
        if (firstByte >= 0x80)
        {
            field = (ReadUInt32(stream) << 4) | (field & 0x0F);
        }

        return new Key(field, (Wire)(firstByte & 7));
    }

    public static void WriteKey(Stream stream, Key key) => WriteUInt32(stream, (key.Field << 3) | (uint)key.WireType);

    /// <summary>Skips the value behind a key. A stream that can seek may end up past its end.</summary>
    public static void SkipKey(Stream stream, Key key)
    {
        switch (key.WireType)
        {
            case Wire.Varint:
                ReadSkipVarInt(stream);
                break;
            case Wire.Fixed64:
                SkipForward(stream, 8);
                break;
            case Wire.LengthDelimited:
                SkipForward(stream, ReadUInt32(stream));
                break;
            case Wire.Fixed32:
                SkipForward(stream, 4);
                break;
            default:
                throw WireError.UnknownWireType(key.WireType);
        }
    }

    public static void ReadSkipVarInt(Stream stream)
    {
        while ((ReadRequiredByte(stream) & 0x80) != 0)
        {
        }
    }

    public static void SkipBytes(Stream stream)
    {
        uint length = ReadUInt32(stream);
        if (stream.CanSeek)
        {
            SkipForward(stream, length);
            return;
        }

        byte[] buffer = ArrayPool<byte>.Shared.Rent((int)Math.Min(length, 4096));
        try
        {
            for (uint skipped = 0; skipped < length;)
            {
                int read = stream.Read(buffer, 0, (int)Math.Min(length - skipped, (uint)buffer.Length));
                skipped += read > 0 ? (uint)read : throw WireError.Truncated(length, skipped);
            }
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(buffer);
        }
    }

    /// <summary>The value behind a key, as it stands on the wire; a length is written in its shortest form.</summary>
    public static byte[] ReadValueBytes(Stream stream, Key key)
    {
        switch (key.WireType)
        {
            case Wire.Varint:
                return ReadVarIntBytes(stream);
            case Wire.Fixed64:
                return ReadBlock(stream, 8, prefix: []);
            case Wire.Fixed32:
                return ReadBlock(stream, 4, prefix: []);
            case Wire.LengthDelimited:
                uint length = ReadUInt32(stream);
                var prefix = new MemoryStream();
                WriteUInt32(prefix, length);
                return ReadBlock(stream, length, prefix.ToArray());
            default:
                throw WireError.UnknownWireType(key.WireType);
        }
    }

    public static byte[] ReadVarIntBytes(Stream stream)
    {
        Span<byte> bytes = stackalloc byte[LongestVarint];
        for (int i = 0; i < bytes.Length; i++)
        {
            bytes[i] = ReadRequiredByte(stream);
            if ((bytes[i] & 0x80) == 0)
            {
                return bytes[..(i + 1)].ToArray();
            }
        }

        throw WireError.VarintTooLong();
    }

    private static void SkipForward(Stream stream, uint length)
    {
        // Memory streams refuse a position that no array can have. Past the end is past the end.
        long farthest = stream is MemoryStream ? int.MaxValue - stream.Position : length;
        stream.Seek(Math.Min(length, farthest), SeekOrigin.Current);
    }
}
