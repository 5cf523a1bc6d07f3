using SkiaSharp;

namespace Engine.Ui;

/// <summary>What the painter remembers of a graphic from its last painting, to detect changes.</summary>
internal sealed class PaintedGraphic
{
    public Graphic Graphic { get; set; } = null!;

    public long Version { get; set; } = -1;

    public SKMatrix Matrix { get; set; }

    /// <summary>Pixels of a canvas unit, whatever the objects themselves are scaled by.</summary>
    public float CanvasScale { get; set; }

    public SKRectI Clip { get; set; }

    /// <summary>The pixels that it has touched.</summary>
    public SKRectI Bounds { get; set; }

    /// <summary>Its place in the order of painting; below 0 until it has one.</summary>
    public int Order { get; set; } = -1;

    /// <summary>The last comparison that found it shown.</summary>
    public long Pass { get; set; }

    /// <summary>Makes it fit for another graphic, which has never been painted.</summary>
    public void Clear() => (Graphic, Version, Bounds, Order) = (null!, -1, SKRectI.Empty, -1);
}
