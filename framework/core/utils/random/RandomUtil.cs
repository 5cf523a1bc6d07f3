namespace zorv.utils;

public static class RandomUtil
{
    /// <summary>An index drawn by its weight.</summary>
    public static int SelectRandomIdx(IRandom rand, int[] power) => FindIdx(power, rand.Next(Sum(power)));

    /// <inheritdoc cref="SelectRandomIdx(IRandom, int[])"/>
    public static int SelectRandomIdx(Random rand, int[] power) => FindIdx(power, rand.Next(Sum(power)));

    /// <summary>A value from the first item to below the second; the only one, or 0 for none.</summary>
    public static int GetRandomRangeValue(IRandom rand, IReadOnlyList<int> vals)
    {
        if (vals.Count == 0)
        {
            return 0;
        }

        int low = vals[0];
        int high = vals.Count > 1 ? vals[1] : low;
        return low == high ? high : rand.Next(low, high);
    }

    public static T? SelectRandomItem<T>(IRandom rand, IReadOnlyList<T> items) =>
        items.Count == 0 ? default : items[rand.Next(items.Count)];

    internal static int Sum(int[] power)
    {
        int total = 0;
        foreach (int value in power)
        {
            total += value;
        }

        return total;
    }

    internal static int FindIdx(int[] power, int draw)
    {
        for (int i = 0; i < power.Length; i++)
        {
            draw -= power[i];
            if (draw < 0)
            {
                return i;
            }
        }

        return 0;
    }
}
