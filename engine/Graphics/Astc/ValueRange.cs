/*
 * Unpacks sequences of small numbers from a block and scales them to colours or weights. BitsFor
 * gives the length of such a sequence. Read goes through it group by group, has UnpackThrees or
 * UnpackFives expand the packed digits, and puts each digit above its value's plain bits. ToColor
 * and ToWeight then take one such joined value.
 */
using System.Numerics;

namespace Engine.Graphics.Astc;

/// <summary>
/// How finely weights or colour values are written. Each value has some plain bits, and above them a digit of base 3 or 5, or
/// none (base 1). Five digits of base 3 are packed into 8 bits, three of base 5 into 7.
/// </summary>
internal readonly record struct ValueRange(int Base, int Bits)
{
    /// <summary>
    /// Each number is 1, 3 or 5 times a power of two. The list must stand above All, as static
    /// initializers run in textual order.
    /// </summary>
    private static readonly int[] s_Levels = [2, 3, 4, 5, 6, 8, 10, 12, 16, 20, 24, 32, 40, 48, 64, 80, 96, 128, 160, 192, 256];

    /// <summary>From coarse to fine.</summary>
    public static ValueRange[] All { get; } =
        [.. s_Levels.Select(static n => new ValueRange(n >> BitOperations.TrailingZeroCount(n), BitOperations.TrailingZeroCount(n)))];

    public int Levels => Base << Bits;

    /// <summary>How many bits of a group's packed digits follow each of its values.</summary>
    private ReadOnlySpan<byte> Shares => Base switch
    {
        3 => [2, 2, 1, 2, 1],
        5 => [3, 2, 2],
        _ => [0],
    };

    /// <summary>
    /// The digits' share is rounded up: 16 values of base 3 without plain bits take (128 + 4) / 5 =
    /// 26 bits.
    /// </summary>
    public int BitsFor(int count) => (count * Bits) + Base switch
    {
        3 => ((8 * count) + 4) / 5,
        5 => ((7 * count) + 2) / 3,
        _ => 0,
    };

    public void Read(UInt128 bits, Span<int> values)
    {
        ReadOnlySpan<byte> shares = Shares;
        for (int start = 0; start < values.Length; start += shares.Length)
        {
            // The last group may be short; the digit bits of its missing values are not read and
            // count as 0.
            Span<int> group = values.Slice(start, Math.Min(shares.Length, values.Length - start));
            int packed = 0;
            for (int i = 0, filled = 0; i < group.Length; filled += shares[i++])
            {
                group[i] = bits.Field(0, Bits);
                packed |= bits.Field(Bits, shares[i]) << filled;
                bits >>= Bits + shares[i];
            }

            // Base 1 goes to UnpackFives too, with packed = 0, which gives digits of 0.
            int digits = Base == 3 ? UnpackThrees(packed) : UnpackFives(packed);
            for (int i = 0; i < group.Length; i++)
            {
                group[i] |= ((digits >> (4 * i)) & 15) << Bits;
            }
        }
    }

    /// <summary>From 0 to 255.</summary>
    public int ToColor(int value)
    {
        if (Base == 1)
        {
            return Repeat(value, 8);
        }

        // The lowest bit is left out because Spread uses it for mirroring. The last case serves
        // 192 levels; 3 and 5 have none, as ChooseColorRange stops at 6.
        int x = (value & ((1 << Bits) - 1)) >> 1;
        (int step, int offset) = Levels switch
        {
            6 => (204, 0),
            10 => (113, 0),
            12 => (93, x * 0b100010110),
            20 => (54, x * 0b100001100),
            24 => (44, (x << 7) | (x << 2) | x),
            40 => (26, (x << 7) | (x << 1) | (x >> 1)),
            48 => (22, (x << 6) | x),
            80 => (13, (x << 6) | (x >> 1)),
            96 => (11, (x << 5) | (x >> 2)),
            160 => (6, (x << 5) | (x >> 3)),
            _ => (5, (x << 4) | (x >> 4)),
        };
        // With 6 levels, the values 0 to 5 become 0, 255, 51, 204, 102 and 153.
        return Spread(value, step, offset, 255);
    }

    /// <summary>From 0 to 64.</summary>
    public int ToWeight(int value)
    {
        int x = (value & ((1 << Bits) - 1)) >> 1;
        int weight = Levels switch
        {
            3 or 5 => ((value * 63) + (Base / 2)) / (Base - 1),
            6 => Spread(value, 50, 0, 63),
            10 => Spread(value, 28, 0, 63),
            12 => Spread(value, 23, x * 0b1000101, 63),
            20 => Spread(value, 13, x * 0b1000010, 63),
            24 => Spread(value, 11, (x << 5) | x, 63),
            _ => Repeat(value, 6),
        };
        // Up to here the highest weight is 63. Raising the upper half makes it 64 and keeps 32 in
        // the middle: five levels give 0, 16, 32, 48 and 64.
        return weight > 32 ? weight + 1 : weight;
    }

    // The lowest bit mirrors the value into the upper half.
    private int Spread(int value, int step, int offset, int max) => ((((value >> Bits) * step) + offset) >> 2) ^ ((value & 1) * max);

    private int Repeat(int value, int width)
    {
        int repeated = value << (width - Bits);
        // The filled part doubles each time: 101 in 8 bits goes from 10100000 over 10110100 to
        // 10110110. Bits must be at least 1, or filled would stay 0.
        for (int filled = Bits; filled < width; filled *= 2)
        {
            repeated |= repeated >> filled;
        }

        return repeated;
    }

    /// <summary>Five digits, four bits each, the first lowest.</summary>
    private static int UnpackThrees(int packed)
    {
        (int low, int high) = ((packed >> 2) & 7, (packed >> 5) & 3) switch
        {
            (7, _) => (((packed >> 5) << 2) | (packed & 3), 0x22),
            (_, 3) => (packed & 31, 0x20 | (packed >> 7)),
            (_, int fourth) => (packed & 31, ((packed >> 7) << 4) | fourth),
        };
        // A digit ends at 2, so a bit pair of 3 is free to say that the third digit is 2. For low
        // = 0b10111 the result is 0x211: the digits 1, 1, 2.
        return (high << 12) | (low & 3, (low >> 2) & 3) switch
        {
            (3, int first) => 0x200 | (low & 16) | Math.Min(first, 2),
            (int first, 3) => 0x220 | first,
            (int first, int second) => ((low >> 4) << 8) | (second << 4) | first,
        };
    }

    /// <summary>Three digits, four bits each, the first lowest.</summary>
    private static int UnpackFives(int packed)
    {
        bool isThirdFour = (packed & 6) == 6;
        if (isThirdFour && packed >> 5 == 0)
        {
            return (((packed & 1) == 1 ? 4 : packed >> 3) << 8) | 0x44;
        }

        int low = isThirdFour ? (packed & 0b11001) | ((~packed >> 4) & 6) : packed & 31;
        // Three low bits of 5 say that the second digit is 4: packed = 45 has low = 13 and gives
        // the digits 1, 4, 1. Values of 6 and 7 can't get here, as the cases above take them out.
        return ((isThirdFour ? 4 : packed >> 5) << 8) | ((low & 7) == 5 ? 0x40 | (low >> 3) : ((low >> 3) << 4) | (low & 7));
    }
}
