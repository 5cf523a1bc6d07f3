/*
 * Turns integers to little-endian before the base class stores them: 0x0102 becomes the bytes 02
 * 01.
 */
namespace zorv.utils;

/// <summary>Writes the least significant byte first.</summary>
public sealed class ByteBufferWriterLE(byte[] buffer, int start, int end) : ByteBufferWriterData(buffer, start, end)
{
    /// <summary>
    /// Null counts as length 0, for the base check to refuse.
    /// </summary>
    public ByteBufferWriterLE(byte[] buffer)
        : this(buffer, 0, buffer?.Length ?? 0)
    {
    }

    public override void WriteInt16(short val) => Put(ByteOrder.LittleEndian(val));

    public override void WriteInt32(int val) => Put(ByteOrder.LittleEndian(val));

    public override void WriteInt64(long val) => Put(ByteOrder.LittleEndian(val));
}
