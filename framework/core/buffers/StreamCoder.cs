/*
 * Moves integers of one to eight bytes between a stream and a small stack buffer. Each read fills
 * the buffer with ReadExactly, which goes on after partial reads, and then decodes it; each
 * multi-byte write encodes into the buffer and sends it in one Write call. Nothing is kept between
 * calls, so the stream's own position decides where the next value lies.
 */
using System.Buffers.Binary;

namespace zorv.utils;

/// <summary>Integers on byte streams, in the byte order that the name ends with. A stream that ends early is an error.</summary>
public static class StreamCoder
{
    public static byte ReadByte(Stream memory)
    {
        Span<byte> bytes = stackalloc byte[1];
        // Stream.ReadByte would return -1 at the end of the stream; ReadExactly throws instead.
        memory.ReadExactly(bytes);
        return bytes[0];
    }

    public static short ReadShortBE(Stream memory)
    {
        Span<byte> bytes = stackalloc byte[2];
        memory.ReadExactly(bytes);
        return BinaryPrimitives.ReadInt16BigEndian(bytes);
    }

    /// <summary>
    /// The result is signed: the bytes FE FF give -2.
    /// </summary>
    public static short ReadShortLE(Stream memory)
    {
        Span<byte> bytes = stackalloc byte[2];
        memory.ReadExactly(bytes);
        return BinaryPrimitives.ReadInt16LittleEndian(bytes);
    }

    public static int ReadUnsignedMediumBE(Stream memory)
    {
        Span<byte> bytes = stackalloc byte[4];
        // The first byte stays 0 from the zeroed stack buffer, so the result is never negative: FF
        // FF FF gives 16777215, and 01 02 03 gives 0x010203.
        memory.ReadExactly(bytes[1..]);
        return BinaryPrimitives.ReadInt32BigEndian(bytes);
    }

    public static int ReadUnsignedMediumLE(Stream memory)
    {
        Span<byte> bytes = stackalloc byte[4];
        // Here the zero is the last and so the highest byte: 01 02 03 gives 0x030201.
        memory.ReadExactly(bytes[..3]);
        return BinaryPrimitives.ReadInt32LittleEndian(bytes);
    }

    public static int ReadIntBE(Stream memory)
    {
        Span<byte> bytes = stackalloc byte[4];
        memory.ReadExactly(bytes);
        return BinaryPrimitives.ReadInt32BigEndian(bytes);
    }

    public static int ReadIntLE(Stream memory)
    {
        Span<byte> bytes = stackalloc byte[4];
        memory.ReadExactly(bytes);
        return BinaryPrimitives.ReadInt32LittleEndian(bytes);
    }

    public static long ReadLongBE(Stream memory)
    {
        Span<byte> bytes = stackalloc byte[8];
        memory.ReadExactly(bytes);
        return BinaryPrimitives.ReadInt64BigEndian(bytes);
    }

    public static long ReadLongLE(Stream memory)
    {
        Span<byte> bytes = stackalloc byte[8];
        memory.ReadExactly(bytes);
        return BinaryPrimitives.ReadInt64LittleEndian(bytes);
    }

    public static void WriteByte(Stream memory, int value) => memory.WriteByte((byte)value);

    /// <summary>
    /// Only the low 16 bits are written, so 70000, which is 0x11170, goes out as 11 70.
    /// </summary>
    public static void WriteShortBE(Stream memory, int value)
    {
        Span<byte> bytes = stackalloc byte[2];
        BinaryPrimitives.WriteInt16BigEndian(bytes, (short)value);
        memory.Write(bytes);
    }

    public static void WriteShortLE(Stream memory, int value)
    {
        Span<byte> bytes = stackalloc byte[2];
        BinaryPrimitives.WriteInt16LittleEndian(bytes, (short)value);
        memory.Write(bytes);
    }

    public static void WriteMediumBE(Stream memory, int value)
    {
        Span<byte> bytes = stackalloc byte[4];
        BinaryPrimitives.WriteInt32BigEndian(bytes, value);
        // Leaves out the highest byte, so 0x01020304 goes out as 02 03 04. The sign is lost with
        // it: -1 comes back from ReadUnsignedMediumBE as 16777215.
        memory.Write(bytes[1..]);
    }

    public static void WriteMediumLE(Stream memory, int value)
    {
        Span<byte> bytes = stackalloc byte[4];
        BinaryPrimitives.WriteInt32LittleEndian(bytes, value);
        // In this order the highest byte is the last: 0x01020304 goes out as 04 03 02.
        memory.Write(bytes[..3]);
    }

    public static void WriteIntBE(Stream memory, int value)
    {
        Span<byte> bytes = stackalloc byte[4];
        BinaryPrimitives.WriteInt32BigEndian(bytes, value);
        memory.Write(bytes);
    }

    public static void WriteIntLE(Stream memory, int value)
    {
        Span<byte> bytes = stackalloc byte[4];
        BinaryPrimitives.WriteInt32LittleEndian(bytes, value);
        memory.Write(bytes);
    }

    public static void WriteLongBE(Stream memory, long value)
    {
        Span<byte> bytes = stackalloc byte[8];
        BinaryPrimitives.WriteInt64BigEndian(bytes, value);
        memory.Write(bytes);
    }

    public static void WriteLongLE(Stream memory, long value)
    {
        Span<byte> bytes = stackalloc byte[8];
        BinaryPrimitives.WriteInt64LittleEndian(bytes, value);
        memory.Write(bytes);
    }
}
