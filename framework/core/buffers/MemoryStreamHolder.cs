namespace zorv.utils;

/// <summary>Holds one leased memory stream at a time and gives it back when disposed.</summary>
public sealed class MemoryStreamHolder : IDisposable
{
    private MemoryStream? stream;
    private MemoryStreamPool? destroy;

    public MemoryStream Get(MemoryStreamPool pool)
    {
        Release();
        stream = pool.Malloc();
        destroy = pool;
        return stream;
    }

    public void Release()
    {
        (MemoryStream? held, MemoryStreamPool? giveBack) = (stream, destroy);
        (stream, destroy) = (null, null);
        if (held is not null)
        {
            giveBack?.Free(held);
        }
    }

    public void Dispose() => Release();
}
