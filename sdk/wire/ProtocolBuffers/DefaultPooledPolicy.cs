namespace Tavu.ProtocolBuffers;

/// <summary>Keeps up to <paramref name="capacity"/> objects of each type.</summary>
public class DefaultPooledPolicy(int capacity) : IPooledObjectPolicy
{
    private readonly Dictionary<Type, Stack<object>> pools = [];
    private readonly int capacity = capacity;

    public T Pop<T>()
        where T : class, IPooledDisposable, new()
    {
        lock (pools)
        {
            if (pools.TryGetValue(typeof(T), out Stack<object>? pool) && pool.TryPop(out object? inst))
            {
                return (T)inst;
            }
        }

        return new T();
    }

    public void Put<T>(T inst)
        where T : class, IPooledDisposable
    {
        lock (pools)
        {
            if (!pools.TryGetValue(inst.GetType(), out Stack<object>? pool))
            {
                pool = new Stack<object>(capacity);
                pools.Add(inst.GetType(), pool);
            }

            if (pool.Count < capacity)
            {
                pool.Push(inst);
            }
        }
    }
}
