using Engine.Graphics;
using SkiaSharp;

namespace Engine.Ui;

/// <summary>What some canvases show of an area, kept up to date for the window's canvas or as a texture for cameras.</summary>
internal sealed class UiPicture(UiSystem ui, IReadOnlyList<Canvas> canvases) : IDisposable
{
    private readonly UiPainter m_Painter = new();
    private long m_ComparedChanges = -1;
    private Rect m_Area;
    private bool m_IsDamaged;
    private RenderTexture? m_Texture;
    private bool m_IsTextureStale;

    public long PaintedGraphics => m_Painter.PaintedGraphics;

    /// <summary>Whether it differs from what was painted last. As long as the UI stands still, asking costs nothing.</summary>
    public bool NeedsPaint(Rect area)
    {
        if (m_ComparedChanges != ui.Changes || m_Area != area)
        {
            ui.UpdateLayout();
            (m_ComparedChanges, m_Area) = (ui.Changes, area);
            m_IsDamaged |= m_Painter.Compare(canvases, area);
            m_IsTextureStale |= m_IsDamaged;
        }

        return m_IsDamaged;
    }

    public void Paint(SKCanvas target, Rect area)
    {
        NeedsPaint(area);
        m_IsDamaged = false;
        m_Painter.Paint(target);
    }

    public RenderTexture ToTexture(GraphicsDevice device, Rect area)
    {
        NeedsPaint(area);
        if (m_Texture == null || m_Texture.Width != (int)area.Width || m_Texture.Height != (int)area.Height)
        {
            m_Texture?.Destroy();
            m_Texture = new RenderTexture(new RenderTextureDescriptor((int)area.Width, (int)area.Height)) { Name = "UI" };
            m_IsTextureStale = true;
        }

        if (m_IsTextureStale)
        {
            device.Paint(m_Texture, Replace);
            m_IsTextureStale = false;
        }

        return m_Texture;
    }

    public void Dispose()
    {
        m_Painter.Dispose();
        m_Texture?.Destroy();
    }

    private void Replace(SKCanvas target)
    {
        target.Clear(SKColors.Transparent);
        Paint(target, m_Area);
    }
}
