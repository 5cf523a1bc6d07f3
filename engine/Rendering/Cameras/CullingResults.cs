namespace Engine.Rendering;

/// <summary>What one camera sees in this frame. It goes back to the context when the frame ends.</summary>
public sealed class CullingResults
{
    public static CullingResults Empty { get; } = new();

    internal List<Renderer> Renderers { get; } = [];

    internal List<InstancedDraw> Draws { get; } = [];

    internal void Clear()
    {
        Renderers.Clear();
        Draws.Clear();
    }
}
