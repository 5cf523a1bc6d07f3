namespace zorv.utils;

/// <summary>A pool of objects for one thread at a time.</summary>
public class ObjPoolInsNoThreadSafe<T>
{
    private readonly Stack<T> pools = new();
    private int cacheLimit = 32;

    public void SetCacheLimit(int limit) => cacheLimit = limit;

    /// <summary>A pooled object, as its last user left it, or null: the caller then makes one.</summary>
    public T? Malloc() => pools.TryPop(out T? obj) ? obj : default;

    public void Free(T obj)
    {
        if (pools.Count < cacheLimit)
        {
            pools.Push(obj);
        }
    }
}
