namespace zorv.utils;

public static class NumUtil
{
    /// <summary>Bits in one word of a bit array.</summary>
    public static readonly long LONG_BITS = 64;

    /// <summary>The absolute value; the most negative number gives the largest one.</summary>
    public static int ToAbs(int val) => val == int.MinValue ? int.MaxValue : Math.Abs(val);

    /// <inheritdoc cref="ToAbs(int)"/>
    public static long ToAbs(long val) => val == long.MinValue ? long.MaxValue : Math.Abs(val);
}
