namespace zorv.utils;

/// <summary>A scratch array and stream of fixed size for each thread.</summary>
public class ThreadLocalMemoryStreamData(int maxSize)
{
    private readonly ThreadLocal<MemoryStreamData> msCache = new(() => new MemoryStreamData(maxSize));

    /// <summary>The thread's own, at position 0, with its old contents. Done with before it is asked for again.</summary>
    public MemoryStreamData GetCacheMemoryData()
    {
        MemoryStreamData data = msCache.Value!;
        data.Stream.Position = 0;
        return data;
    }
}
