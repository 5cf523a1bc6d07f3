using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>The only caller of OpenGL: it holds the state, makes what draws need and deletes what nobody needs.</summary>
public sealed partial class GraphicsDevice : IDisposable
{
    private readonly GL m_Gl;
    private readonly ConcurrentQueue<(GpuResourceKind Kind, uint Name)> m_Deletions = new();
    private bool m_IsDisposed;

    /// <param name="getAddress">Finds OpenGL's functions; the context must be current on this thread.</param>
    public GraphicsDevice(Func<string, nint> getAddress) => m_Gl = GL.GetApi(getAddress);

    /// <summary>Of the window's drawing area, in pixels.</summary>
    public int ScreenWidth { get; set; }

    public int ScreenHeight { get; set; }

    /// <summary>Whether cameras have drawn to the screen in this frame.</summary>
    public bool HasDrawnToScreen { get; private set; }

    /// <summary>To be called after someone else has used OpenGL.</summary>
    public void ForgetState()
    {
    }

    /// <summary>To be called after the frame has been shown.</summary>
    public void EndFrame()
    {
        HasDrawnToScreen = false;
        DeleteReleased();
    }

    public void Dispose()
    {
        DeleteReleased();
        m_IsDisposed = true;
        m_Gl.Dispose();
    }

    internal void DeleteLater(GpuResource resource)
    {
        if (!m_IsDisposed)
        {
            m_Deletions.Enqueue((resource.Kind, resource.Name));
        }
    }

    private void DeleteReleased()
    {
        while (m_Deletions.TryDequeue(out var released))
        {
            switch (released.Kind)
            {
                case GpuResourceKind.Texture:
                    m_Gl.DeleteTexture(released.Name);
                    break;
                case GpuResourceKind.Buffer:
                    m_Gl.DeleteBuffer(released.Name);
                    break;
                case GpuResourceKind.Program:
                    m_Gl.DeleteProgram(released.Name);
                    break;
                case GpuResourceKind.Framebuffer:
                    m_Gl.DeleteFramebuffer(released.Name);
                    break;
            }
        }
    }
}
