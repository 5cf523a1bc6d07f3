/*
 * Static helpers that keep no state between calls. The builders and ToArray return new containers
 * with the same elements, the Equals overloads compare element by element, and Shuffle and Swap
 * change what they are given. RandInPool asks for the weights twice, so probFn must answer the
 * same both times.
 */
namespace zorv.utils;

/// <summary>Builds, compares, shuffles and draws from small containers.</summary>
public class Collections
{
    public static List<T> ToList<T>(params T[]? vals) => vals is null ? [] : [.. vals];

    public static HashSet<T> ToSet<T>(params T[]? vals) => vals is null ? [] : [.. vals];

    /// <summary>Takes keys and values in turn.</summary>
    public static Dictionary<T, T> ToMap<T>(params T[]? kvs)
        where T : notnull
    {
        var map = new Dictionary<T, T>();
        if (kvs is null)
        {
            return map;
        }

        // Three arguments leave 3 % 2 = 1, a key without a value, and are refused before anything
        // is added. A repeated key fails later, in Add.
        if (kvs.Length % 2 != 0)
        {
            throw new Exception("key value num not match");
        }

        for (int i = 0; i < kvs.Length; i += 2)
        {
            map.Add(kvs[i], kvs[i + 1]);
        }

        return map;
    }

    public static T[] ToArray<T>(ICollection<T> col)
    {
        var array = new T[col.Count];
        col.CopyTo(array, 0);
        return array;
    }

    public static bool Equals<T>(IList<T> l1, IList<T> l2) => l1.Count == l2.Count && l1.SequenceEqual(l2);

    /// <summary>
    /// The first test covers the same array and two nulls; a single null gives false.
    /// </summary>
    public static bool Equals<T>(T[]? t1, T[]? t2) =>
        t1 == t2 || (t1 is not null && t2 is not null && ((ReadOnlySpan<T>)t1).SequenceEqual(t2));

    /// <summary>
    /// One direction is enough: sets have no duplicates, so with equal counts l2 can't hold
    /// anything extra.
    /// </summary>
    public static bool Equals<T>(ISet<T> l1, ISet<T> l2) => l1.Count == l2.Count && l1.All(l2.Contains);

    public static bool Equals<TKey, TValue>(IDictionary<TKey, TValue> l1, IDictionary<TKey, TValue> l2) =>
        l1.Count == l2.Count && l1.All(pair =>
            l2.TryGetValue(pair.Key, out TValue? value) && EqualityComparer<TValue>.Default.Equals(pair.Value, value));

    /// <summary>Shuffles in place: alike for calls within the same millisecond.</summary>
    public static void Shuffle<T>(IList<T> list)
    {
        var random = new Random((int)TimeUtil.GetTickCount());
        for (int i = 0; i < list.Count; i++)
        {
            Swap(list, i, random.Next(list.Count));
        }
    }

    public static void Swap<T>(IList<T> list, int i, int j) => (list[i], list[j]) = (list[j], list[i]);

    public static void Swap<T>(ref T t1, ref T t2) => (t1, t2) = (t2, t1);

    /// <summary>Draws an item by its weight; the default value when no item has any.</summary>
    public static T? RandInPool<T>(IList<T> items, Func<T, int> probFn)
    {
        int total = 0;
        foreach (T item in items)
        {
            total += probFn(item);
        }

        if (total <= 0)
        {
            return default;
        }

        int draw = Random.Shared.Next(total);
        foreach (T item in items)
        {
            // Weights 2, 0 and 3 give a total of 5 and draws 0 to 4: 0 and 1 fall below zero at
            // the first item, 2 to 4 at the third. A weight of 0 is never drawn.
            draw -= probFn(item);
            if (draw < 0)
            {
                return item;
            }
        }

        return default;
    }
}
