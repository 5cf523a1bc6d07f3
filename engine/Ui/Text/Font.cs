using Engine.Assets;
using Engine.Graphics;
using SkiaSharp;
using Topten.RichTextKit;

namespace Engine.Ui;

/// <summary>A typeface. Characters that it lacks come from the system's fonts, or are drawn as a box.</summary>
public sealed class Font : EngineObject
{
    private static Font? s_Default;
    private float? m_CenterShift;

    static Font() => FontFallback.CharacterMatcher = new SystemFallbacks(FontFallback.CharacterMatcher);

    internal Font(SKTypeface typeface) => Typeface = typeface;

    /// <summary>The packaged font of that name, or the system's own where the app brings none.</summary>
    public static Font Default => s_Default.IsAlive() ? s_Default : s_Default = LoadDefault();

    /// <summary>The system's default once the font is destroyed: using a disposed typeface would crash the process.</summary>
    internal SKTypeface Typeface { get; private set; }

    /// <summary>
    /// How far the middle of the capitals lies below the middle of the line, as a fraction of the font size: a line has more
    /// room for accents than for descenders.
    /// </summary>
    internal float CenterShift => m_CenterShift ??= MeasureCenterShift();

    internal FontMapper Mapper => field ??= new OnlyFont(this);

    [AssetReader(".ttf", ".otf")]
    private static Font Read(AssetFile file)
    {
        using var data = SKData.CreateCopy(file.Bytes);
        return new Font(SKTypeface.FromData(data) ?? throw new InvalidDataException($"{file.Key} is no font."));
    }

    protected override void OnDestroy()
    {
        if (Typeface == SKTypeface.Default)
        {
            return;
        }

        ShaperCache.Remove(Typeface);
        Typeface.Dispose();
        Typeface = SKTypeface.Default;

        // Skia's two glyph caches, the global one and the GPU context's, each keep the typeface alive.
        SKGraphics.PurgeFontCache();
        GraphicsDevice.Current?.PurgeGlyphsLater();
    }

    private static Font LoadDefault() =>
        Resources.Load<Font>("fonts/default") is { IsDestroyed: false } packaged ? packaged : new(SKTypeface.Default) { Name = "system" };

    private float MeasureCenterShift()
    {
        using var font = new SKFont(Typeface, 1000);
        SKFontMetrics metrics = font.Metrics;
        return (-metrics.Ascent - metrics.Descent - metrics.CapHeight) / 2000;
    }

    /// <summary>Weight and slant are made from the one typeface when it is drawn.</summary>
    private sealed class OnlyFont(Font font) : FontMapper
    {
        public override SKTypeface TypefaceFromStyle(IStyle style, bool ignoreFontVariants) => font.Typeface;
    }
}
