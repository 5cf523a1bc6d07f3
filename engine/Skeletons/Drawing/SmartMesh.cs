using Engine.Graphics;

namespace Engine.Skeletons;

/// <summary>A mesh that knows what it was last built from.</summary>
public sealed class SmartMesh
{
    public Mesh Mesh { get; } = new() { Name = "Skeleton" };

    public RenderInstruction BuiltFrom { get; } = new();
}
