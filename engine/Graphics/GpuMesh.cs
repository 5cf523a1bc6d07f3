namespace Engine.Graphics;

/// <summary>A mesh's buffers on the graphics device.</summary>
internal sealed class GpuMesh(GraphicsDevice device, int streamCount)
{
    public GraphicsDevice Device { get; } = device;

    public GpuResource?[] Streams { get; } = new GpuResource?[streamCount];

    public GpuResource? Indices { get; set; }

    /// <summary>Where each part begins and how long it is, in indices.</summary>
    public List<(int Start, int Count)> Parts { get; } = [];

    public void Release()
    {
        Indices?.Release();
        foreach (GpuResource? stream in Streams)
        {
            stream?.Release();
        }
    }
}
