using Silk.NET.OpenGL;

namespace Engine.Graphics;

public partial class GraphicsDevice
{
    private readonly Dictionary<(uint Color, uint Depth), uint> m_Framebuffers = [];
    private RenderTexture? m_TargetColor;
    private RenderTexture? m_TargetDepth;
    private Rect m_Viewport;

    /// <summary>What is drawn into a destroyed or refused texture goes nowhere.</summary>
    private bool IsTargetGone => !CanUse(m_TargetColor) || !CanUse(m_TargetDepth);

    /// <summary>Sets the render target, and the viewport to all of it. No texture at all means the screen.</summary>
    /// <param name="color">A texture; its own depth is used when no other is given.</param>
    /// <param name="depth">A texture for the depth alone.</param>
    public void SetTarget(RenderTexture? color, RenderTexture? depth = null)
    {
        RenderTexture? measured = color ?? depth;
        var whole = new Rect(0, 0, measured?.Width ?? ScreenWidth, measured?.Height ?? ScreenHeight);
        depth = depth == color ? null : depth;
        if (m_TargetColor == color && m_TargetDepth == depth)
        {
            SetViewport(whole);
            return;
        }

        m_StateChanges++;
        m_TargetColor = color;
        m_TargetDepth = depth;
        m_Viewport = whole;
        BindTarget();
    }

    /// <summary>Limits drawing and clearing to a part of the target.</summary>
    public void SetViewport(Rect area)
    {
        if (m_Viewport != area)
        {
            m_Viewport = area;
            ApplyViewport();
        }
    }

    public void Clear(ClearFlags flags, Color color, float depth = 1, int stencil = 0)
    {
        if (IsTargetGone)
        {
            return;
        }

        BeginDrawing();

        // A clear doesn't heed the viewport by itself.
        m_Gl.Enable(EnableCap.ScissorTest);
        m_Gl.Scissor((int)m_Viewport.X, (int)m_Viewport.Y, (uint)m_Viewport.Width, (uint)m_Viewport.Height);
        ClearBound(flags, color, depth, stencil);
        m_Gl.Disable(EnableCap.ScissorTest);
    }

    /// <summary>Copies the colours of one target over another, stretched when their sizes differ.</summary>
    public void Copy(RenderTexture? source, RenderTexture? destination)
    {
        if (!CanUse(source) || !CanUse(destination))
        {
            return;
        }

        // Making a framebuffer binds it, so both must be there first.
        uint read = FramebufferOf(source, null);
        uint draw = FramebufferOf(destination, null);
        m_Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, read);
        m_Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, draw);
        m_Gl.BlitFramebuffer(
            0, 0, source?.Width ?? ScreenWidth, source?.Height ?? ScreenHeight,
            0, 0, destination?.Width ?? ScreenWidth, destination?.Height ?? ScreenHeight,
            ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Linear);
        HasDrawnToScreen |= destination is null;
        BindTarget();
    }

    /// <summary>The colours of a target: four bytes a pixel, row by row from the bottom.</summary>
    /// <exception cref="InvalidOperationException">The texture was destroyed, or is too large.</exception>
    public unsafe byte[] ReadPixels(RenderTexture? source = null)
    {
        if (!CanUse(source))
        {
            throw new InvalidOperationException($"{source} has no pixels: it was destroyed, or is too large.");
        }

        int width = source?.Width ?? ScreenWidth;
        int height = source?.Height ?? ScreenHeight;
        byte[] pixels = new byte[width * height * 4];
        m_Gl.BindFramebuffer(FramebufferTarget.Framebuffer, FramebufferOf(source, null));
        fixed (byte* start = pixels)
        {
            m_Gl.ReadPixels(0, 0, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, start);
        }

        BindTarget();
        return pixels;
    }

    internal bool CanDrawInto(TextureFormat format)
    {
        if (format == TextureFormat.Astc4x4 || !Enum.IsDefined(format))
        {
            return false;
        }

        var probe = new RenderTexture(new RenderTextureDescriptor(1, 1) { ColorFormat = format });
        bool canDraw = TryClear(NameOf(probe), isDepth: false);
        probe.Destroy();
        return canDraw;
    }

    /// <summary>Leaves the target as it is. False when the device can't draw into the texture.</summary>
    private bool TryClear(uint texture, bool isDepth)
    {
        uint before = (uint)m_Gl.GetInteger(GetPName.DrawFramebufferBinding);
        uint framebuffer = m_Gl.GenFramebuffer();
        bool isComplete = Attach(framebuffer, isDepth ? 0 : texture, isDepth ? texture : 0) == GLEnum.FramebufferComplete;
        if (isComplete)
        {
            ClearBound(ClearFlags.All, new Color(0, 0, 0, 0));
        }

        m_Gl.BindFramebuffer(FramebufferTarget.Framebuffer, before);
        m_Gl.DeleteFramebuffer(framebuffer);
        return isComplete;
    }

    private void ClearBound(ClearFlags flags, Color color, float depth = 1, int stencil = 0)
    {
        ClearBufferMask mask = 0;
        if (flags.HasFlag(ClearFlags.Color))
        {
            mask |= ClearBufferMask.ColorBufferBit;
            m_Gl.ColorMask(true, true, true, true);
            m_Gl.ClearColor(color.R, color.G, color.B, color.A);
        }

        if (flags.HasFlag(ClearFlags.Depth))
        {
            mask |= ClearBufferMask.DepthBufferBit;
            m_Gl.DepthMask(true);

            // The float overload is glClearDepthf, which needs OpenGL 4.1.
            m_Gl.ClearDepth((double)depth);
        }

        if (flags.HasFlag(ClearFlags.Stencil))
        {
            mask |= ClearBufferMask.StencilBufferBit;
            m_Gl.ClearStencil(stencil);
        }

        m_Pass = null;
        m_Gl.Clear(mask);
    }

    private void BindTarget()
    {
        m_Gl.BindFramebuffer(FramebufferTarget.Framebuffer, IsTargetGone ? 0 : FramebufferOf(m_TargetColor, m_TargetDepth));
        ApplyViewport();
    }

    private void ApplyViewport() =>
        m_Gl.Viewport((int)m_Viewport.X, (int)m_Viewport.Y, (uint)m_Viewport.Width, (uint)m_Viewport.Height);

    private void BeginDrawing()
    {
        if (HasDrawnToScreen || m_TargetColor is not null || m_TargetDepth is not null)
        {
            return;
        }

        HasDrawnToScreen = true;
        if (m_Viewport != new Rect(0, 0, ScreenWidth, ScreenHeight))
        {
            // The rest of the screen still shows an older frame.
            ClearBound(ClearFlags.Color, Color.Black);
        }
    }

    private uint FramebufferOf(RenderTexture? color, RenderTexture? depth)
    {
        if ((color ?? depth) is null)
        {
            return 0;
        }

        uint colorName = color?.Descriptor.ColorFormat is null ? 0 : NameOf(color);
        uint depthName = (depth ?? color)!.Descriptor.DepthFormat == DepthFormat.None ? 0 : DepthNameOf((depth ?? color)!);
        if (m_Framebuffers.TryGetValue((colorName, depthName), out uint known))
        {
            return known;
        }

        uint framebuffer = m_Gl.GenFramebuffer();
        m_LiveObjects++;
        GLEnum status = Attach(framebuffer, colorName, depthName);
        if (status != GLEnum.FramebufferComplete)
        {
            // Deleting the bound framebuffer makes the screen the target again.
            m_Gl.DeleteFramebuffer(framebuffer);
            m_LiveObjects--;
            (m_TargetColor, m_TargetDepth, m_Viewport) = (null, null, default);
            throw new InvalidOperationException($"Nothing can be drawn into {color} with depth {depth}: {status}.");
        }

        m_Framebuffers.Add((colorName, depthName), framebuffer);
        return framebuffer;
    }

    /// <summary>Binds the framebuffer, and tells whether it can be drawn into.</summary>
    private GLEnum Attach(uint framebuffer, uint colorName, uint depthName)
    {
        m_Gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
        if (colorName != 0)
        {
            m_Gl.FramebufferTexture2D(
                FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, colorName, 0);
        }
        else
        {
            m_Gl.DrawBuffer(DrawBufferMode.None);
            m_Gl.ReadBuffer(ReadBufferMode.None);
        }

        if (depthName != 0)
        {
            m_Gl.FramebufferTexture2D(
                FramebufferTarget.Framebuffer, FramebufferAttachment.DepthStencilAttachment, TextureTarget.Texture2D, depthName, 0);
        }

        return m_Gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer);
    }

    private void DeleteFramebuffersOf(uint texture)
    {
        foreach (((uint color, uint depth) key, uint framebuffer) in m_Framebuffers)
        {
            if (key.color == texture || key.depth == texture)
            {
                m_Gl.DeleteFramebuffer(framebuffer);
                m_LiveObjects--;
                m_Framebuffers.Remove(key);
            }
        }
    }
}
