/*
 * Fetches integers through the base class in the machine's byte order and turns them from
 * little-endian, so the bytes 01 02 give 0x0201 on any machine.
 */
namespace zorv.utils;

/// <summary>Reads the least significant byte first.</summary>
public sealed class ByteBufferReaderLE(byte[] buffer, int start, int end) : ByteBufferReaderBase(buffer, start, end)
{
    /// <summary>
    /// Null counts as length 0 here, so that the base constructor's check can refuse it.
    /// </summary>
    public ByteBufferReaderLE(byte[] buffer)
        : this(buffer, 0, buffer?.Length ?? 0)
    {
    }

    public override short GetInt16() => ByteOrder.LittleEndian(Peek<short>());

    public override int GetInt32() => ByteOrder.LittleEndian(Peek<int>());

    public override long GetInt64() => ByteOrder.LittleEndian(Peek<long>());

    public override short ReadInt16() => ByteOrder.LittleEndian(Take<short>());

    public override int ReadInt32() => ByteOrder.LittleEndian(Take<int>());

    public override long ReadInt64() => ByteOrder.LittleEndian(Take<long>());
}
