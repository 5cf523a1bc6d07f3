namespace zorv.utils;

/// <summary>One pool of objects for all threads.</summary>
public static class ObjPoolIns<T>
{
    private static readonly Stack<T> pools = new();
    private static int cacheLimit = 32;

    public static void SetCacheLimit(int limit) => cacheLimit = limit;

    /// <summary>A pooled object, as its last user left it, or null: the caller then makes one.</summary>
    public static T? Malloc()
    {
        lock (pools)
        {
            return pools.TryPop(out T? obj) ? obj : default;
        }
    }

    public static void Free(T obj)
    {
        lock (pools)
        {
            if (pools.Count < cacheLimit)
            {
                pools.Push(obj);
            }
        }
    }
}
