namespace Engine.Graphics.Astc;

/// <summary>The two colours between which a partition's texels lie.</summary>
internal readonly record struct Endpoints(Color32 Low, Color32 High)
{
    public static int ValueCountOf(int mode) => ((mode / 4) + 1) * 2;

    public static Endpoints Decode(int mode, ReadOnlySpan<int> v) => mode switch
    {
        0 => Greys(v[0], v[1], 255, 255),
        1 => GreyWithOffset((v[0] >> 2) | (v[1] & 0xC0), v[1] & 0x3F),
        4 => Greys(v[0], v[1], v[2], v[3]),
        5 => Greys(Start(v, 0), End(v, 0), Start(v, 1), End(v, 1)),
        6 => Scaled(v, 255, 255),
        8 => Pair((v[0], v[2], v[4], 255), (v[1], v[3], v[5], 255)),
        9 => Pair((Start(v, 0), Start(v, 1), Start(v, 2), 255), (End(v, 0), End(v, 1), End(v, 2), 255)),
        10 => Scaled(v, v[4], v[5]),
        12 => Pair((v[0], v[2], v[4], v[6]), (v[1], v[3], v[5], v[7])),
        13 => Pair((Start(v, 0), Start(v, 1), Start(v, 2), Start(v, 3)), (End(v, 0), End(v, 1), End(v, 2), End(v, 3))),

        // The others have high dynamic range.
        _ => new(AstcDecoder.ErrorColor, AstcDecoder.ErrorColor),
    };

    private static Endpoints Greys(int low, int high, int lowAlpha, int highAlpha) =>
        new(Clamp((low, low, low, lowAlpha)), Clamp((high, high, high, highAlpha)));

    private static Endpoints GreyWithOffset(int low, int offset) => Greys(low, low + offset, 255, 255);

    private static Endpoints Scaled(ReadOnlySpan<int> v, int lowAlpha, int highAlpha) =>
        new(Clamp(((v[0] * v[3]) >> 8, (v[1] * v[3]) >> 8, (v[2] * v[3]) >> 8, lowAlpha)), Clamp((v[0], v[1], v[2], highAlpha)));

    // If the brighter endpoint comes first, red and green are stored relative to blue, which is more precise near grey.
    private static Endpoints Pair((int R, int G, int B, int A) first, (int R, int G, int B, int A) second) =>
        second.R + second.G + second.B >= first.R + first.G + first.B
            ? new(Clamp(first), Clamp(second))
            : new(TowardsBlue(second), TowardsBlue(first));

    private static Color32 TowardsBlue((int R, int G, int B, int A) c) => Clamp(((c.R + c.B) >> 1, (c.G + c.B) >> 1, c.B, c.A));

    // A channel as start and offset: the start borrows its top bit from the offset, which keeps six bits with a sign.
    private static int Start(ReadOnlySpan<int> v, int channel) => (v[2 * channel] >> 1) | (v[(2 * channel) + 1] & 0x80);

    private static int End(ReadOnlySpan<int> v, int channel) => Start(v, channel) + ((v[(2 * channel) + 1] << 25) >> 26);

    private static Color32 Clamp((int R, int G, int B, int A) c) =>
        new(byte.CreateSaturating(c.R), byte.CreateSaturating(c.G), byte.CreateSaturating(c.B), byte.CreateSaturating(c.A));
}
