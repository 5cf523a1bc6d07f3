/*
 * Turns integers to big-endian before the base class stores them: 0x0102 becomes the bytes 01 02.
 */
namespace zorv.utils;

/// <summary>Writes the most significant byte first.</summary>
public sealed class ByteBufferWriterBE(byte[] buffer, int start, int end) : ByteBufferWriterData(buffer, start, end)
{
    /// <summary>
    /// Null counts as length 0, for the base check to refuse.
    /// </summary>
    public ByteBufferWriterBE(byte[] buffer)
        : this(buffer, 0, buffer?.Length ?? 0)
    {
    }

    public override void WriteInt16(short val) => Put(ByteOrder.BigEndian(val));

    public override void WriteInt32(int val) => Put(ByteOrder.BigEndian(val));

    public override void WriteInt64(long val) => Put(ByteOrder.BigEndian(val));
}
