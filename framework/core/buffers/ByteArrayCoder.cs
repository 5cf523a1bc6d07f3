/*
 * Reads and writes integers of one to eight bytes at any index of a byte array, aligned or not.
 * Apart from the single-byte methods, which index the array directly, each method gets its bytes
 * through Window, which checks both ends before anything is read or written. A write that doesn't
 * fit therefore leaves the array unchanged. The methods keep no state and return no new position,
 * so callers advance the index themselves.
 */
using System.Buffers.Binary;

namespace zorv.utils;

/// <summary>Integers in byte arrays: big-endian, or little-endian with the suffix LE.</summary>
public static class ByteArrayCoder
{
    public static byte GetByte(byte[] memory, int index) => memory[index];

    public static short GetShort(byte[] memory, int index) =>
        BinaryPrimitives.ReadInt16BigEndian(Window(memory, index, 2));

    public static short GetShortLE(byte[] memory, int index) =>
        BinaryPrimitives.ReadInt16LittleEndian(Window(memory, index, 2));

    /// <summary>
    /// The top byte of the result stays 0, so it is never negative: 01 02 03 gives 0x010203, or
    /// 66051.
    /// </summary>
    public static int GetUnsignedMedium(byte[] memory, int index)
    {
        Span<byte> bytes = Window(memory, index, 3);
        return bytes[0] << 16 | bytes[1] << 8 | bytes[2];
    }

    public static int GetUnsignedMediumLE(byte[] memory, int index)
    {
        Span<byte> bytes = Window(memory, index, 3);
        return bytes[0] | bytes[1] << 8 | bytes[2] << 16;
    }

    public static int GetInt(byte[] memory, int index) =>
        BinaryPrimitives.ReadInt32BigEndian(Window(memory, index, 4));

    public static int GetIntLE(byte[] memory, int index) =>
        BinaryPrimitives.ReadInt32LittleEndian(Window(memory, index, 4));

    public static long GetLong(byte[] memory, int index) =>
        BinaryPrimitives.ReadInt64BigEndian(Window(memory, index, 8));

    public static long GetLongLE(byte[] memory, int index) =>
        BinaryPrimitives.ReadInt64LittleEndian(Window(memory, index, 8));

    /// <summary>
    /// Only the low 8 bits are kept: 300 is stored as 44.
    /// </summary>
    public static void SetByte(byte[] memory, int index, int value) => memory[index] = (byte)value;

    /// <summary>
    /// Only the low 16 bits are kept: 40000 comes back from GetShort as -25536.
    /// </summary>
    public static void SetShort(byte[] memory, int index, int value) =>
        BinaryPrimitives.WriteInt16BigEndian(Window(memory, index, 2), (short)value);

    public static void SetShortLE(byte[] memory, int index, int value) =>
        BinaryPrimitives.WriteInt16LittleEndian(Window(memory, index, 2), (short)value);

    /// <summary>
    /// The top 8 bits are dropped, and the sign with them: -1 is stored as FF FF FF and read back
    /// as 16777215.
    /// </summary>
    public static void SetMedium(byte[] memory, int index, int value)
    {
        Span<byte> bytes = Window(memory, index, 3);
        bytes[0] = (byte)(value >> 16);
        bytes[1] = (byte)(value >> 8);
        bytes[2] = (byte)value;
    }

    public static void SetMediumLE(byte[] memory, int index, int value)
    {
        Span<byte> bytes = Window(memory, index, 3);
        bytes[0] = (byte)value;
        bytes[1] = (byte)(value >> 8);
        bytes[2] = (byte)(value >> 16);
    }

    public static void SetInt(byte[] memory, int index, int value) =>
        BinaryPrimitives.WriteInt32BigEndian(Window(memory, index, 4), value);

    public static void SetIntLE(byte[] memory, int index, int value) =>
        BinaryPrimitives.WriteInt32LittleEndian(Window(memory, index, 4), value);

    public static void SetLong(byte[] memory, int index, long value) =>
        BinaryPrimitives.WriteInt64BigEndian(Window(memory, index, 8), value);

    public static void SetLongLE(byte[] memory, int index, long value) =>
        BinaryPrimitives.WriteInt64LittleEndian(Window(memory, index, 8), value);

    private static Span<byte> Window(byte[] memory, int index, int size)
    {
        // Callers expect the array's own index error, not that of a span.
        _ = memory[index];
        // Both checks are needed: for four bytes at index -1 the last one, 2, may well exist,
        // while at index 2 of an array of 4 only this line fails, at 5.
        _ = memory[index + size - 1];
        return memory.AsSpan(index, size);
    }
}
