using System.Buffers.Binary;

namespace zorv.utils;

/// <summary>Reads the least significant byte first.</summary>
public sealed class ByteBufferReaderLE(byte[] buffer, int start, int end) : ByteBufferReaderBase(buffer, start, end)
{
    public ByteBufferReaderLE(byte[] buffer)
        : this(buffer, 0, buffer?.Length ?? 0)
    {
    }

    public override short GetInt16() => BinaryPrimitives.ReadInt16LittleEndian(Peek(2));

    public override int GetInt32() => BinaryPrimitives.ReadInt32LittleEndian(Peek(4));

    public override long GetInt64() => BinaryPrimitives.ReadInt64LittleEndian(Peek(8));

    public override short ReadInt16() => BinaryPrimitives.ReadInt16LittleEndian(Take(2));

    public override int ReadInt32() => BinaryPrimitives.ReadInt32LittleEndian(Take(4));

    public override long ReadInt64() => BinaryPrimitives.ReadInt64LittleEndian(Take(8));
}
