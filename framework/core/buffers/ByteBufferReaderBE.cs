/*
 * Fetches integers through the base class in the machine's byte order and turns them from
 * big-endian, so the bytes 01 02 give 0x0102 on any machine.
 */
namespace zorv.utils;

/// <summary>Reads the most significant byte first.</summary>
public sealed class ByteBufferReaderBE(byte[] buffer, int start, int end) : ByteBufferReaderBase(buffer, start, end)
{
    /// <summary>
    /// Null counts as length 0 here, so that the base constructor's check can refuse it.
    /// </summary>
    public ByteBufferReaderBE(byte[] buffer)
        : this(buffer, 0, buffer?.Length ?? 0)
    {
    }

    public override short GetInt16() => ByteOrder.BigEndian(Peek<short>());

    public override int GetInt32() => ByteOrder.BigEndian(Peek<int>());

    public override long GetInt64() => ByteOrder.BigEndian(Peek<long>());

    public override short ReadInt16() => ByteOrder.BigEndian(Take<short>());

    public override int ReadInt32() => ByteOrder.BigEndian(Take<int>());

    public override long ReadInt64() => ByteOrder.BigEndian(Take<long>());
}
