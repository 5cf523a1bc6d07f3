/*
 * Holds a colour as four floats and does component-wise arithmetic on it without clamping, so
 * results may leave 0 to 1. Text goes through TryParse, which Parse wraps to throw instead of
 * returning false.
 */
using System.Globalization;

namespace Engine;

/// <summary>A colour of four components, usually 0 to 1, not premultiplied.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);

    public Color WithAlpha(float alpha) => this with { A = alpha };

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public static Color Lerp(Color from, Color to, float t) => new(
        from.R + ((to.R - from.R) * t), from.G + ((to.G - from.G) * t),
        from.B + ((to.B - from.B) * t), from.A + ((to.A - from.A) * t));

    /// <summary>Reads "#rrggbb" or "#rrggbbaa".</summary>
    public static Color Parse(string text) =>
        TryParse(text, out Color color) ? color : throw new FormatException($"\"{text}\" is not a colour like #rrggbb or #rrggbbaa.");

    public static bool TryParse(string text, out Color color)
    {
        // Null, a missing # or another digit count fails here. Eight hex digits fill the uint
        // exactly, so parsing can't overflow.
        if (text is ['#', .. var digits] && digits.Length is 6 or 8 &&
            uint.TryParse(text.AsSpan(1), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out uint value))
        {
            if (text.Length == 7)
            {
                // Opaque alpha goes into the low byte so that both forms unpack alike: #ff8000
                // becomes 0xFF8000FF, which gives R 1, G 128/255, B 0, A 1.
                value = (value << 8) | 0xFF;
            }

            color = new Color((value >> 24) / 255f, ((value >> 16) & 0xFF) / 255f, ((value >> 8) & 0xFF) / 255f, (value & 0xFF) / 255f);
            return true;
        }

        color = default;
        return false;
    }
}
