namespace Engine.Graphics;

internal enum GpuResourceKind
{
    Texture,
    Buffer,
    Program,
}

/// <summary>
/// One thing that lives on the graphics device. It may be released at any time and on any thread:
/// the device deletes it when no draw can need it any more.
/// </summary>
internal sealed class GpuResource(GraphicsDevice device, GpuResourceKind kind, uint name)
{
    private int m_IsReleased;

    ~GpuResource() => Release();

    public GraphicsDevice Device { get; } = device;

    public GpuResourceKind Kind { get; } = kind;

    public uint Name { get; } = name;

    public void Release()
    {
        if (Interlocked.Exchange(ref m_IsReleased, 1) == 0)
        {
            Device.DeleteLater(this);
            GC.SuppressFinalize(this);
        }
    }
}
