using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Says which mesh the object's renderer draws.</summary>
public sealed class MeshFilter : Component
{
    [Stored("mesh")]
    private Mesh? m_SharedMesh;

    public Mesh? SharedMesh { get => m_SharedMesh; set => m_SharedMesh = value; }
}
