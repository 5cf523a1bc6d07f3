using System.Numerics;
using SkiaSharp;

namespace Engine.Desktop;

/// <summary>A display without a window: the picture stays in memory.</summary>
public sealed class HeadlessDisplay : Display
{
    private SKSurface m_Surface;
    private Vector2 m_Size;
    private float m_Scale;
    private bool m_IsEmpty = true;

    public HeadlessDisplay(int width, int height, float scale = 1)
    {
        m_Surface = CreateSurface(width, height);
        m_Size = new Vector2(width, height);
        m_Scale = scale;
    }

    public override Vector2 Size => m_Size;

    public override float Scale => m_Scale;

    public override bool NeedsPaint => m_IsEmpty;

    /// <summary>How often something has been painted.</summary>
    public int PaintCount { get; private set; }

    /// <summary>Where the caret was when text input was turned on; none while it is off.</summary>
    public Rect? TextInputCaret { get; private set; }

    public void Resize(int width, int height, float scale = 1)
    {
        m_Surface.Dispose();
        m_Surface = CreateSurface(width, height);
        m_Size = new Vector2(width, height);
        m_Scale = scale;
        m_IsEmpty = true;
    }

    public override void Paint(Action<SKCanvas> painter)
    {
        PaintCount++;
        m_IsEmpty = false;
        m_Surface.Canvas.Clear(SKColors.Black);
        painter(m_Surface.Canvas);
    }

    public SKImage Snapshot() => m_Surface.Snapshot();

    public override void StartTextInput(Rect caret) => TextInputCaret = caret;

    public override void StopTextInput() => TextInputCaret = null;

    public override void Dispose() => m_Surface.Dispose();

    // Raster drawing is fastest in this order of channels.
    private static SKSurface CreateSurface(int width, int height) =>
        SKSurface.Create(new SKImageInfo(width, height, SKColorType.Bgra8888, SKAlphaType.Premul))
        ?? throw new ArgumentException($"A picture of {width} x {height} pixels can't be made.");
}
