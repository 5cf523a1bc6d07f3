using SkiaSharp;

namespace Engine.Ui;

/// <summary>How a graphic was painted last: what differs has to be painted again.</summary>
internal sealed class PaintedState
{
    public bool IsStale { get; set; } = true;
    public SKMatrix Matrix { get; set; }
    public SKRectI Clip { get; set; }
    public SKRectI Bounds { get; set; }
    public int Order { get; set; }
    public long Pass { get; set; }
}
