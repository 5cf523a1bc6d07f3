using System.Collections.Frozen;

namespace zorv.utils;

public static class Primitive
{
    private static readonly FrozenSet<Type> types = FrozenSet.Create(
        typeof(bool), typeof(sbyte), typeof(byte), typeof(short), typeof(ushort), typeof(int), typeof(uint),
        typeof(long), typeof(ulong), typeof(float), typeof(double), typeof(string));

    /// <summary>True for flags, integers, floats and text; not for characters, decimals and enumerations.</summary>
    public static bool IsPrimitive(Type type) => types.Contains(type);
}
