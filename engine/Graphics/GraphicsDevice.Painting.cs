using SkiaSharp;

namespace Engine.Graphics;

public partial class GraphicsDevice
{
    private readonly GRContext m_Skia;
    private (SKSurface Surface, int Width, int Height)? m_Screen;
    private bool m_HasStaleGlyphs;

    /// <summary>Empties Skia's GPU caches when the frame ends, once for all the fonts that were destroyed in it.</summary>
    internal void PurgeGlyphsLater() => m_HasStaleGlyphs = true;

    /// <summary>Lets a painter draw over what the screen shows. The canvas is valid only during the call.</summary>
    internal void PaintScreen(Action<SKCanvas> painter)
    {
        HandOver();
        if (m_Screen is not { } screen || screen.Width != ScreenWidth || screen.Height != ScreenHeight)
        {
            m_Screen?.Surface.Dispose();
            m_Screen = null;

            // Pictures of the old size are of no more use, and a resize leaves many.
            m_Skia.PurgeUnlockedResources(scratchResourcesOnly: false);
            m_Screen = screen = (CreateSurface(0, ScreenWidth, ScreenHeight, stencilBits: 8), ScreenWidth, ScreenHeight);
        }

        Paint(screen.Surface, painter);
    }

    /// <summary>The same for a texture. Afterwards the screen is the target.</summary>
    internal void Paint(RenderTexture target, Action<SKCanvas> painter)
    {
        if (!CanUse(target))
        {
            return;
        }

        uint framebuffer = FramebufferOf(target, null);
        HandOver();
        using SKSurface surface = CreateSurface(framebuffer, target.Width, target.Height, stencilBits: 0);
        Paint(surface, painter);
    }

    private static GRContext CreateSkia(Func<string, nint> getAddress)
    {
        // An X11 session has the egl entry points too, and Skia crashes on them.
        using var functions = GRGlInterface.Create(name => name.StartsWith("egl", StringComparison.Ordinal) ? 0 : getAddress(name));
        return GRContext.CreateGl(functions) ?? throw new PlatformNotSupportedException("The UI can't draw with this OpenGL driver.");
    }

    private void HandOver()
    {
        ReportErrors();
        m_Skia.ResetContext();
    }

    private void PurgeStaleGlyphs()
    {
        if (m_HasStaleGlyphs)
        {
            m_HasStaleGlyphs = false;
            HandOver();
            m_Skia.PurgeResources();
            ForgetState();
        }
    }

    private void Paint(SKSurface surface, Action<SKCanvas> painter)
    {
        SKCanvas canvas = surface.Canvas;
        canvas.Save();
        try
        {
            painter(canvas);
        }
        finally
        {
            canvas.RestoreToCount(1);
            surface.Flush();
            m_Skia.Submit(false);
            ForgetState();
        }
    }

    private SKSurface CreateSurface(uint framebuffer, int width, int height, int stencilBits)
    {
        const uint rgba8 = 0x8058;
        using var target = new GRBackendRenderTarget(width, height, 0, stencilBits, new GRGlFramebufferInfo(framebuffer, rgba8));
        return SKSurface.Create(m_Skia, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888)
            ?? throw new InvalidOperationException($"The UI can't draw into a target of {width} x {height} pixels.");
    }

    private void DisposeSkia()
    {
        m_Screen?.Surface.Dispose();

        // Skia images that are still alive must not call the driver once the window is gone.
        m_Skia.AbandonContext(releaseResources: true);
        m_Skia.Dispose();
    }
}
