using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>The only caller of OpenGL: it holds the state, makes what draws need and deletes what nobody needs.</summary>
public sealed partial class GraphicsDevice : IDisposable
{
    private readonly GL m_Gl;
    private readonly ConcurrentQueue<(GpuResourceKind Kind, uint Name)> m_Deletions = new();
    private readonly uint m_VertexArray;
    private long m_Draws;
    private long m_Instances;
    private long m_StateChanges;
    private long m_UploadedBytes;
    private int m_LiveObjects;
    private volatile bool m_IsDisposed;

    /// <param name="getAddress">Finds OpenGL's functions; the context must be current on this thread.</param>
    public GraphicsDevice(Func<string, nint> getAddress)
    {
        m_Gl = GL.GetApi(getAddress);
        m_Skia = CreateSkia(getAddress);
        m_VertexArray = m_Gl.GenVertexArray();
        m_White = new Texture2D(1, 1, TextureFormat.Rgba32, [255, 255, 255, 255]) { Name = "white" };
        MaxTextureSize = m_Gl.GetInteger(GetPName.MaxTextureSize);
        ForgetState();
        Current = this;
    }

    /// <summary>The most texels that a texture may have along a side.</summary>
    public int MaxTextureSize { get; }

    /// <summary>Of the window's drawing area, in pixels.</summary>
    public int ScreenWidth { get; set; }

    public int ScreenHeight { get; set; }

    /// <summary>Whether cameras have drawn to the screen in this frame.</summary>
    public bool HasDrawnToScreen { get; private set; }

    public DeviceCounters Counters => new(m_Draws, m_Instances, m_StateChanges, m_UploadedBytes, m_LiveObjects);

    /// <summary>The device of the open window.</summary>
    internal static GraphicsDevice? Current { get; private set; }

    /// <summary>To be called when the frame is complete.</summary>
    public void EndFrame()
    {
        HasDrawnToScreen = false;
        DeleteReleased();
        PurgeStaleGlyphs();
        ReportErrors();
    }

    public void Dispose()
    {
        if (m_IsDisposed)
        {
            return;
        }

        DisposeSkia();
        DeleteReleased();
        m_IsDisposed = true;
        m_White.Destroy();
        m_Gl.Dispose();
        if (Current == this)
        {
            Current = null;
        }
    }

    /// <summary>Call it before Skia uses this context: reading an OpenGL error clears it, so Skia would swallow ours.</summary>
    internal void ReportErrors()
    {
        // Each kind of error is kept once, but a lost context may answer with one for ever.
        for (int i = 0; i < 8 && m_Gl.GetError() is var error and not GLEnum.NoError; i++)
        {
            EngineConsole.Error($"[GraphicsDevice] OpenGL reports {error}.");
        }
    }

    /// <summary>Any thread may ask for a deletion; it happens between two frames.</summary>
    internal void DeleteLater(GpuResource resource)
    {
        if (!m_IsDisposed)
        {
            m_Deletions.Enqueue((resource.Kind, resource.Name));
        }
    }

    private GpuResource Own(GpuResourceKind kind, uint name)
    {
        m_LiveObjects++;
        return new GpuResource(this, kind, name);
    }

    private void DeleteReleased()
    {
        while (m_Deletions.TryDequeue(out (GpuResourceKind Kind, uint Name) released))
        {
            m_LiveObjects--;
            switch (released.Kind)
            {
                case GpuResourceKind.Texture:
                    DeleteFramebuffersOf(released.Name);
                    // OpenGL may give the name to another texture.
                    m_BoundTextures.AsSpan().Replace(released.Name, 0u);
                    m_Gl.DeleteTexture(released.Name);
                    break;
                case GpuResourceKind.Buffer:
                    m_Gl.DeleteBuffer(released.Name);
                    break;
                case GpuResourceKind.Program:
                    // OpenGL keeps a program for as long as it is in use.
                    m_Gl.UseProgram(0);
                    m_Program = null;
                    m_Gl.DeleteProgram(released.Name);
                    break;
            }
        }
    }
}
