namespace zorv.utils;

/// <summary>Holds one leased byte array at a time and gives it back when disposed.</summary>
public sealed class ByteBufferHolder : IDisposable
{
    private byte[]? buffer;
    private ByteBufferPool? destroy;

    public byte[] Get(ByteBufferPool pool)
    {
        Release();
        buffer = pool.Malloc();
        destroy = pool;
        return buffer;
    }

    /// <summary>A new array that belongs to no pool.</summary>
    public byte[] Get(int size)
    {
        Release();
        return buffer = new byte[size];
    }

    public void Release()
    {
        (byte[]? held, ByteBufferPool? giveBack) = (buffer, destroy);
        (buffer, destroy) = (null, null);
        if (held is not null)
        {
            giveBack?.Free(held);
        }
    }

    public void Dispose() => Release();
}
