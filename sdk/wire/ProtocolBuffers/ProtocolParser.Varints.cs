namespace Tavu.ProtocolBuffers;

public static partial class ProtocolParser
{
    public static uint ReadUInt32(Stream stream)
    {
        uint value = 0;
        for (int shift = 0; ; shift += 7)
        {
            byte next = ReadRequiredByte(stream);
            if (shift == 28 && (next & 0xF0) != 0)
            {
                throw WireError.LargerThan32Bit();
            }

            value |= (uint)(next & 0x7F) << shift;
            if ((next & 0x80) == 0)
            {
                return value;
            }
        }
    }

    public static void WriteUInt32(Stream stream, uint val) => WriteUInt64(stream, val);

    public static ulong ReadUInt64(Stream stream)
    {
        ulong value = 0;
        for (int shift = 0; ; shift += 7)
        {
            byte next = ReadRequiredByte(stream);
            if (shift == 63 && (next & 0xFE) != 0)
            {
                throw WireError.LargerThan64Bit();
            }

            value |= (ulong)(next & 0x7F) << shift;
            if ((next & 0x80) == 0)
            {
                return value;
            }
        }
    }

    public static void WriteUInt64(Stream stream, ulong val)
    {
        while (val >= 0x80)
        {
            stream.WriteByte((byte)(val | 0x80));
            val >>= 7;
        }

        stream.WriteByte((byte)val);
    }

    /// <summary>Keeps the low 32 bits: a negative number arrives with all ten bytes.</summary>
    public static int ReadInt32(Stream stream) => (int)ReadUInt64(stream);

    public static void WriteInt32(Stream stream, int val) => WriteUInt64(stream, (ulong)val);

    public static long ReadInt64(Stream stream) => (long)ReadUInt64(stream);

    public static void WriteInt64(Stream stream, long val) => WriteUInt64(stream, (ulong)val);

    public static int ReadZInt32(Stream stream)
    {
        uint val = ReadUInt32(stream);
        return (int)(val >> 1) ^ -(int)(val & 1);
    }

    public static void WriteZInt32(Stream stream, int val) => WriteUInt32(stream, (uint)((val << 1) ^ (val >> 31)));

    public static long ReadZInt64(Stream stream)
    {
        ulong val = ReadUInt64(stream);
        return (long)(val >> 1) ^ -(long)(val & 1);
    }

    public static void WriteZInt64(Stream stream, long val) => WriteUInt64(stream, (ulong)((val << 1) ^ (val >> 63)));
}
