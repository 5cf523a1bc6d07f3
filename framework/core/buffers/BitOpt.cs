namespace zorv.utils;

/// <summary>Single bits in integers, where an index past the width wraps around, and in arrays of 64-bit words.</summary>
public static class BitOpt
{
    public static int Idx2maskInt(int bit)
    {
        Args.Verify(bit is >= 0 and < 32, "bit error");
        return 1 << bit;
    }

    public static long Idx2maskLong(int bit)
    {
        Args.Verify(bit is >= 0 and < 64, "bit error");
        return 1L << bit;
    }

    public static int SetBit(int data, int bit) => data | 1 << bit;

    public static long SetBit(long data, int bit) => data | 1L << bit;

    public static int ClearBit(int data, int bit) => data & ~(1 << bit);

    public static long ClearBit(long data, int bit) => data & ~(1L << bit);

    public static bool IsSetBit(int data, int bit) => (data & 1 << bit) != 0;

    public static bool IsSetBit(long data, int bit) => (data & 1L << bit) != 0;

    /// <summary>An array of words for that many bits; multiples of 64 get a spare word.</summary>
    public static long[] NewBitArrayLong(int bitSize) => new long[(bitSize + NumUtil.LONG_BITS) / NumUtil.LONG_BITS];

    public static void SetBit(long[] array, int bit) => array[WordIndex(bit)] |= 1L << bit;

    public static void ClearBit(long[] array, int bit) => array[WordIndex(bit)] &= ~(1L << bit);

    public static bool IsSetBit(long[] array, int bit) => (array[WordIndex(bit)] & 1L << bit) != 0;

    // A shift, not a division: negative bits must not land in word 0.
    private static int WordIndex(int bit) => bit >> 6;
}
