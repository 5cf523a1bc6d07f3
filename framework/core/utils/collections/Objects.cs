/*
 * Stateless helpers that merge arrays, remove many keys and collect a type's interfaces. Merge may
 * hand back one of its inputs and RemoveAll changes and returns its own, so a result can be the
 * same object as an argument. GetInterfaces passes one set down through the recursive
 * AddInterfaces.
 */
using System.Diagnostics.CodeAnalysis;

namespace zorv.utils;

public static class Objects
{
    private const int MAX_LOOP_DEEP = 16;

    /// <summary>Both arrays in one; the other itself when one is null or empty.</summary>
    [return: NotNullIfNotNull(nameof(t2))]
    public static T[]? Merge<T>(T[]? t1, T[]? t2)
    {
        if (t1 is null || t1.Length == 0)
        {
            return t2;
        }

        if (t2 is null || t2.Length == 0)
        {
            return t1;
        }

        return [.. t1, .. t2];
    }

    public static IDictionary<TKey, TValue> RemoveAll<TKey, TValue>(
        IDictionary<TKey, TValue> dic, IEnumerable<TKey> keys)
    {
        foreach (TKey key in keys)
        {
            dic.Remove(key);
        }

        return dic;
    }

    /// <summary>Removes one element for each key, not every equal one.</summary>
    public static IList<T> RemoveAll<T>(IList<T> lst, IEnumerable<T> keys)
    {
        // The keys must not be the list itself: removing from a List<T> while it is enumerated
        // makes the enumeration throw.
        foreach (T key in keys)
        {
            lst.Remove(key);
        }

        return lst;
    }

    /// <summary>All interfaces of a type, inherited ones included.</summary>
    public static HashSet<Type> GetInterfaces(Type tp)
    {
        var interfaces = new HashSet<Type>();
        AddInterfaces(tp, interfaces, MAX_LOOP_DEEP);
        return interfaces;
    }

    public static void Swap<T>(ref T t1, ref T t2) => Collections.Swap(ref t1, ref t2);

    private static void AddInterfaces(Type tp, HashSet<Type> interfaces, int budget)
    {
        // The type itself starts with 16 and each level down has one less, so the 17th level below
        // it gets -1 and throws.
        if (budget < 0)
        {
            throw new Exception("loop deep limit");
        }

        foreach (Type item in tp.GetInterfaces())
        {
            interfaces.Add(item);
            AddInterfaces(item, interfaces, budget - 1);
        }
    }
}
