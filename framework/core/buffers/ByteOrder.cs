using System.Buffers.Binary;

namespace zorv.utils;

/// <summary>Turns integers from the machine's byte order into the named one, or back: both are the same step.</summary>
internal static class ByteOrder
{
    public static short BigEndian(short val) => BitConverter.IsLittleEndian ? BinaryPrimitives.ReverseEndianness(val) : val;

    public static int BigEndian(int val) => BitConverter.IsLittleEndian ? BinaryPrimitives.ReverseEndianness(val) : val;

    public static long BigEndian(long val) => BitConverter.IsLittleEndian ? BinaryPrimitives.ReverseEndianness(val) : val;

    public static short LittleEndian(short val) => BitConverter.IsLittleEndian ? val : BinaryPrimitives.ReverseEndianness(val);

    public static int LittleEndian(int val) => BitConverter.IsLittleEndian ? val : BinaryPrimitives.ReverseEndianness(val);

    public static long LittleEndian(long val) => BitConverter.IsLittleEndian ? val : BinaryPrimitives.ReverseEndianness(val);
}
