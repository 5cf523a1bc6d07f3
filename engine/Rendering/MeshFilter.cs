using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Says which mesh the object's renderer draws.</summary>
public sealed class MeshFilter : Component
{
    public Mesh? SharedMesh { get; set; }
}
