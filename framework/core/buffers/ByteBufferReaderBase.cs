namespace zorv.utils;

/// <summary>All of a reader but the byte order.</summary>
public abstract class ByteBufferReaderBase : IByteBufferReader
{
    // Always 0 <= start <= pos <= end <= length of buffer.
    private readonly byte[] buffer;
    private readonly int start;
    private readonly int end;
    private int pos;

    protected ByteBufferReaderBase(byte[] buffer, int start, int end)
    {
        Args.Verify(buffer is not null && start >= 0 && end >= start && buffer.Length >= end);
        this.buffer = buffer;
        this.start = start;
        this.end = end;
        pos = start;
    }

    public int Position => pos - start;

    public int BufferLength => end - start;

    public int ReadableBytes => end - pos;

    public void ResetPosition(int pos)
    {
        Args.Verify(pos >= 0 && pos < BufferLength);
        this.pos = start + pos;
    }

    public byte GetByte() => Peek(1)[0];

    public abstract short GetInt16();

    public abstract int GetInt32();

    public abstract long GetInt64();

    public ushort GetUInt16() => (ushort)GetInt16();

    public uint GetUInt32() => (uint)GetInt32();

    public ulong GetUInt64() => (ulong)GetInt64();

    public void GetBytes(byte[] data) => GetBytes(data, 0, data.Length);

    public void GetBytes(byte[] data, int offset, int len)
    {
        CheckWindow(len);
        Array.Copy(buffer, pos, data, offset, len);
    }

    public byte ReadByte() => Take(1)[0];

    public abstract short ReadInt16();

    public abstract int ReadInt32();

    public abstract long ReadInt64();

    public ushort ReadUInt16() => (ushort)ReadInt16();

    public uint ReadUInt32() => (uint)ReadInt32();

    public ulong ReadUInt64() => (ulong)ReadInt64();

    public void ReadBytes(byte[] data) => ReadBytes(data, 0, data.Length);

    public Stream ReadStream(int len)
    {
        var block = ReadBlockByteBuffer(len);
        return new MemoryStream(block.Buffer, block.Offset, block.Length, writable: true, publiclyVisible: true);
    }

    public BlockByteBuffer ReadBlockByteBuffer(int len)
    {
        CheckWindow(len);
        var block = new BlockByteBuffer(buffer, pos, len);
        pos += len;
        return block;
    }

    public void ReadBytes(byte[] data, int offset, int len)
    {
        GetBytes(data, offset, len);
        pos += len;
    }

    public void SkipBytes(int len)
    {
        CheckWindow(len);
        pos += len;
    }

    /// <summary>The next bytes; the cursor stays.</summary>
    private protected ReadOnlySpan<byte> Peek(int len)
    {
        CheckWindow(len);
        return new ReadOnlySpan<byte>(buffer, pos, len);
    }

    /// <summary>The next bytes; the cursor moves past them.</summary>
    private protected ReadOnlySpan<byte> Take(int len)
    {
        var bytes = Peek(len);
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
