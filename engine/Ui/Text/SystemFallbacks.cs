using SkiaSharp;
using Topten.RichTextKit;

namespace Engine.Ui;

/// <summary>Remembers which of the system's fonts has a character: to ask takes longer than to lay out a line.</summary>
internal sealed class SystemFallbacks(ICharacterMatcher system) : ICharacterMatcher
{
    private readonly Dictionary<(string Family, int Weight, int Width, SKFontStyleSlant Slant, int Character), SKTypeface?> m_Known = [];

    public SKTypeface? MatchCharacter(string familyName, int weight, int width, SKFontStyleSlant slant, string[] bcp47, int character)
    {
        (string, int, int, SKFontStyleSlant, int) key = (familyName, weight, width, slant, character);
        if (!m_Known.TryGetValue(key, out SKTypeface? typeface))
        {
            m_Known[key] = typeface = system.MatchCharacter(familyName, weight, width, slant, bcp47, character);
        }

        return typeface;
    }
}
