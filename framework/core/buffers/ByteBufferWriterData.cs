namespace zorv.utils;

/// <summary>All of a writer but the byte order.</summary>
public abstract class ByteBufferWriterData : IByteBufferWriter
{
    // Always 0 <= start <= pos <= end <= length of buffer.
    private readonly byte[] buffer;
    private readonly int start;
    private readonly int end;
    private int pos;

    protected ByteBufferWriterData(byte[] buffer, int start, int end)
    {
        Args.Verify(buffer is not null && start >= 0 && end >= start && buffer.Length >= end);
        this.buffer = buffer;
        this.start = start;
        this.end = end;
        pos = start;
    }

    public int Position => pos - start;

    public int BufferLength => end - start;

    public int WritableBytes => end - pos;

    public void ResetPosition(int pos)
    {
        Args.Verify(pos >= 0 && pos < BufferLength);
        this.pos = start + pos;
    }

    public void SkipBytes(int len)
    {
        CheckWindow(len);
        pos += len;
    }

    public void WriteByte(byte val) => Take(1)[0] = val;

    public abstract void WriteInt16(short val);

    public abstract void WriteInt32(int val);

    public abstract void WriteInt64(long val);

    public void WriteUInt16(ushort val) => WriteInt16((short)val);

    public void WriteUInt32(uint val) => WriteInt32((int)val);

    public void WriteUInt64(ulong val) => WriteInt64((long)val);

    public void WriteBytes(byte[] val) => WriteBytes(val, 0, val.Length);

    public void WriteBytes(byte[] val, int offset, int len)
    {
        CheckWindow(len);
        Array.Copy(val, offset, buffer, pos, len);
        pos += len;
    }

    public byte[] ToArray() => buffer[start..pos];

    public MemoryStream ToStream() => new(buffer, start, pos - start, writable: true, publiclyVisible: true);

    public BlockByteBuffer GetWritableBlock() => new(buffer, pos, end - pos);

    public BlockByteBuffer GetDataBlock() => new(buffer, start, pos - start);

    /// <summary>The next bytes to fill; the cursor moves past them.</summary>
    private protected Span<byte> Take(int len)
    {
        CheckWindow(len);
        var bytes = new Span<byte>(buffer, pos, len);
        pos += len;
        return bytes;
    }

    private void CheckWindow(int len)
    {
        // Unsigned, so that a negative length fails too.
        if ((uint)len > (uint)(end - pos))
            BufferOverflow.Throw();
    }
}
