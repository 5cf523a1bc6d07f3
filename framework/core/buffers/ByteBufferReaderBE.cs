using System.Buffers.Binary;

namespace zorv.utils;

/// <summary>Reads the most significant byte first.</summary>
public sealed class ByteBufferReaderBE(byte[] buffer, int start, int end) : ByteBufferReaderBase(buffer, start, end)
{
    public ByteBufferReaderBE(byte[] buffer)
        : this(buffer, 0, buffer?.Length ?? 0)
    {
    }

    public override short GetInt16() => BinaryPrimitives.ReadInt16BigEndian(Peek(2));

    public override int GetInt32() => BinaryPrimitives.ReadInt32BigEndian(Peek(4));

    public override long GetInt64() => BinaryPrimitives.ReadInt64BigEndian(Peek(8));

    public override short ReadInt16() => BinaryPrimitives.ReadInt16BigEndian(Take(2));

    public override int ReadInt32() => BinaryPrimitives.ReadInt32BigEndian(Take(4));

    public override long ReadInt64() => BinaryPrimitives.ReadInt64BigEndian(Take(8));
}
