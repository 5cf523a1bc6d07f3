namespace zorv.utils;

/// <summary>A pool of objects for each thread.</summary>
public static class ObjPoolInsThreadLocal<T>
{
    [ThreadStatic]
    private static Stack<T>? pools;

    private static int cacheLimit = 32;

    public static void SetCacheLimit(int limit) => cacheLimit = limit;

    /// <summary>A pooled object, as its last user left it, or null: the caller then makes one.</summary>
    public static T? Malloc() => pools is not null && pools.TryPop(out T? obj) ? obj : default;

    public static void Free(T obj)
    {
        pools ??= new Stack<T>();

        // One more than the limit, unlike the shared pools.
        if (pools.Count <= cacheLimit)
        {
            pools.Push(obj);
        }
    }
}
