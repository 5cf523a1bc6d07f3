using System.Globalization;

namespace zorv.utils;

/// <summary>Random values of the primitive types, different in every run.</summary>
public static class RandomValue
{
    private const int MapKeyLimit = 128;

    private static readonly Dictionary<Type, Func<object>> RandomValueSupplier = new()
    {
        [typeof(bool)] = () => Random.Shared.Next(2) == 0,
        [typeof(byte)] = () => unchecked((byte)NextInt()),
        [typeof(short)] = () => unchecked((short)NextInt()),
        [typeof(int)] = () => NextInt(),
        [typeof(long)] = () => (long)NextInt(),
        [typeof(string)] = () => NextInt().ToString(CultureInfo.InvariantCulture),
        [typeof(float)] = () => (float)NextInt(),
        [typeof(double)] = () => Random.Shared.NextDouble(),
    };

    private static readonly Dictionary<Type, Func<object>> MapKeySupplier = new()
    {
        [typeof(byte)] = () => unchecked((byte)NextInt()),
        [typeof(short)] = () => (short)Random.Shared.Next(MapKeyLimit),
        [typeof(int)] = () => Random.Shared.Next(MapKeyLimit),
        [typeof(long)] = () => (long)Random.Shared.Next(MapKeyLimit),
        [typeof(string)] = () => Random.Shared.Next(MapKeyLimit).ToString(CultureInfo.InvariantCulture),
        [typeof(float)] = () => (float)Random.Shared.Next(MapKeyLimit),
        [typeof(double)] = () => (double)Random.Shared.Next(MapKeyLimit),
    };

    /// <summary>A number that is not negative.</summary>
    public static int NextInt() => Random.Shared.Next();

    public static int NextInt(int min, int max) => Random.Shared.Next(min, max);

    /// <summary>An index drawn by its weight; the caller gives the sum of the weights.</summary>
    public static int SelectRandomIdx(int totalPow, int[] fieldPow) =>
        fieldPow.Length == 0 ? 0 : RandomUtil.FindIdx(fieldPow, NextInt() % totalPow);

    public static T NextValue<T>() => (T)RandomValueSupplier[typeof(T)]();

    /// <summary>A value from a small range, so that keys meet.</summary>
    public static T NextMapKey<T>() => (T)MapKeySupplier[typeof(T)]();
}
