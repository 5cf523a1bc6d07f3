/*
 * Keeps returned arrays of 1 to 15 elements in one stack per length, shared by all threads and
 * separate for each T. Malloc pops from the stack whose index is the size, and Free pushes to the
 * one whose index is the array's length, both under one lock. Longer arrays are allocated anew and
 * dropped on return.
 */
namespace zorv.utils;

/// <summary>Pools short arrays by exact length. Reused arrays keep their old elements.</summary>
public static class ObjArrayPoolIns<T>
{
    public static readonly T[] T0 = [];

    private static readonly Stack<T[]>[] pools = MakePools();
    private static int cacheLimit = 32;

    /// <summary>Sets how many arrays of each length are kept.</summary>
    public static void SetCacheLimit(int limit) => cacheLimit = limit;

    public static T[] Malloc(int size)
    {
        if (size == 0)
        {
            return T0;
        }

        if (size < pools.Length)
        {
            lock (pools)
            {
                if (pools[size].TryPop(out T[]? array))
                {
                    return array;
                }
            }
        }

        return new T[size];
    }

    public static void Free(T[] array)
    {
        // Length 0 needs no pool, as Malloc answers it with T0; from 16 on there is no stack.
        if (array.Length == 0 || array.Length >= pools.Length)
        {
            return;
        }

        lock (pools)
        {
            Stack<T[]> pool = pools[array.Length];
            if (pool.Count < cacheLimit)
            {
                pool.Push(array);
            }
        }
    }

    private static Stack<T[]>[] MakePools()
    {
        // The index is the length, so 16 stacks reach up to length 15.
        var stacks = new Stack<T[]>[16];
        for (int i = 0; i < stacks.Length; i++)
        {
            stacks[i] = new Stack<T[]>();
        }

        return stacks;
    }
}
