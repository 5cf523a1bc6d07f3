using Engine.Graphics;
using SkiaSharp;

namespace Engine.Ui;

/// <summary>
/// What a graphic draws, in order, kept until it says something new. Places are the graphic's own: its pivot is at (0, 0).
/// </summary>
public sealed class UiMesh
{
    private readonly List<UiPart> m_Parts = [];

    internal ReadOnlySpan<UiPart> Parts => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(m_Parts);

    /// <summary>The bounding box of all parts, with y pointing down.</summary>
    internal SKRect Bounds { get; private set; } = SKRect.Empty;

    internal bool ShowsGoneSprite => m_Parts.Exists(static part => part.Picture is { IsGone: true });

    internal bool IsStale { get; set; } = true;

    internal Rect DrawnRect { get; set; }

    /// <summary>Cuts off what is added from now on.</summary>
    internal Rect? Window { get; set; }

    public void Clear()
    {
        Window = null;
        m_Parts.Clear();
        Bounds = SKRect.Empty;
    }

    /// <summary>A plain rectangle.</summary>
    public void AddBox(Rect area, Color color) => Add(new UiPart(UiPartKind.Box, FromTop(area), color));

    /// <summary>A sprite stretched over an area, or that part of it that is seen through a window.</summary>
    public void AddSprite(Sprite sprite, Rect area, Color color, Rect? window = null) =>
        Add(UiPartKind.Stretched, sprite, area, color, window);

    /// <summary>A sprite whose borders keep their width, as a frame does.</summary>
    /// <param name="sprite">Its border says what isn't stretched.</param>
    /// <param name="area">What it covers.</param>
    /// <param name="color">Multiplies the sprite's own colours.</param>
    /// <param name="window">Only what lies in it is drawn.</param>
    public void AddSlicedSprite(Sprite sprite, Rect area, Color color, Rect? window = null) =>
        Add(UiPartKind.Sliced, sprite, area, color, window);

    internal void AddGlyphs(SKTextBlob glyphs, float x, float baseline, SKRect bounds, Color color)
    {
        bounds.Offset(x, baseline);
        Add(new UiPart(UiPartKind.Glyphs, bounds, color) { Glyphs = glyphs, Origin = new SKPoint(x, baseline) });
    }

    internal static SKRect FromTop(Rect area) => new(area.X, -area.YMax, area.XMax, -area.Y);

    private static SKRect? FromTop(Rect? area) => area is { } known ? FromTop(known) : null;

    private void Add(UiPartKind kind, Sprite sprite, Rect area, Color color, Rect? window)
    {
        if (!sprite.IsGone)
        {
            Add(new UiPart(kind, FromTop(area), color) { Picture = SpritePicture.Of(sprite), Window = FromTop(window) });
        }
    }

    private void Add(in UiPart part)
    {
        if (part.Area.Width <= 0 || part.Area.Height <= 0 || part.Color.A <= 0)
        {
            return;
        }

        m_Parts.Add(Window == null ? part : part with { Window = FromTop(Window) });
        Bounds = m_Parts.Count == 1 ? part.Area : SKRect.Union(Bounds, part.Area);
    }
}

internal enum UiPartKind : byte
{
    Box,
    Stretched,
    Sliced,
    Glyphs,
}

internal readonly record struct UiPart(UiPartKind Kind, SKRect Area, Color Color)
{
    public SpritePicture? Picture { get; init; }
    public SKRect? Window { get; init; }
    public SKTextBlob? Glyphs { get; init; }
    public SKPoint Origin { get; init; }
}
