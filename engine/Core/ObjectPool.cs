namespace Engine;

/// <summary>Keeps used objects for the next taker, up to a limit.</summary>
public sealed class ObjectPool<T>(Func<T> create, Action<T>? onTake = null)
    where T : class
{
    private const int MostKept = 10000;

    private readonly Stack<T> m_Kept = new();

    public T Take()
    {
        T item = m_Kept.TryPop(out T? kept) ? kept : create();
        onTake?.Invoke(item);
        return item;
    }

    public void Return(T item)
    {
        if (m_Kept.Count < MostKept)
        {
            m_Kept.Push(item);
        }
    }
}

/// <summary>Lists for short use on the main thread.</summary>
public static class ListPool<T>
{
    private static readonly ObjectPool<List<T>> s_Pool = new(() => []);

    public static List<T> Take() => s_Pool.Take();

    public static void Return(List<T> list)
    {
        list.Clear();
        s_Pool.Return(list);
    }
}
