using System.Buffers.Binary;

namespace Tavu.ProtocolBuffers;

public static partial class ProtocolParser
{
    public static uint ReadFixed32(Stream stream)
    {
        uint value = 0;
        for (int shift = 0; shift < 32; shift += 8)
        {
            value |= (uint)ReadRequiredByte(stream) << shift;
        }

        return value;
    }

    public static int ReadSFixed32(Stream stream) => (int)ReadFixed32(stream);

    public static ulong ReadFixed64(Stream stream)
    {
        ulong value = 0;
        for (int shift = 0; shift < 64; shift += 8)
        {
            value |= (ulong)ReadRequiredByte(stream) << shift;
        }

        return value;
    }

    public static long ReadSFixed64(Stream stream) => (long)ReadFixed64(stream);

    public static double ReadDouble(Stream stream) => BitConverter.Int64BitsToDouble(ReadSFixed64(stream));

    public static float ReadFloat(Stream stream)
    {
        Span<byte> bytes = stackalloc byte[4];
        return stream.Read(bytes) == bytes.Length
            ? BinaryPrimitives.ReadSingleLittleEndian(bytes)
            : throw new Exception("short read buffer");
    }

    public static void WriteFixed32(BinaryWriter writer, uint val) => writer.Write(val);

    public static void WriteSFixed32(BinaryWriter writer, int val) => writer.Write(val);

    public static void WriteFixed64(BinaryWriter writer, ulong val) => writer.Write(val);

    public static void WriteSFixed64(BinaryWriter writer, long val) => writer.Write(val);

    public static void WriteFloat(BinaryWriter writer, float val) => writer.Write(val);

    public static void WriteDouble(BinaryWriter writer, double val) => writer.Write(val);
}
