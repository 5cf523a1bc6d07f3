using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>How one instanced draw takes part in the frame.</summary>
public readonly record struct InstancedDrawSettings(Material Material)
{
    public int Layer { get; init; }

    public uint RenderingLayerMask { get; init; } = 1;

    public int Priority { get; init; }

    /// <summary>Around all instances.</summary>
    public Bounds WorldBounds { get; init; }

    /// <summary>The only camera that draws it; none for every camera.</summary>
    public Camera? Camera { get; init; }

    /// <summary>Shader values: those given as arrays hold one for each instance.</summary>
    public PropertyBlock? Properties { get; init; }
}
