namespace zorv.utils;

/// <summary>The operations of a pool, for callers that write their own.</summary>
public interface IObjPool<T>
{
    void SetCacheLimit(int limit);

    T Malloc();

    void Free(T obj);
}
