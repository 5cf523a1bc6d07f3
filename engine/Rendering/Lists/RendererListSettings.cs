using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>What shaders may ask for each object beyond its place. A 2D world has nothing of the kind.</summary>
[Flags]
public enum PerObjectData
{
    None = 0,
}

/// <summary>The order of draws, as one camera sees it.</summary>
public readonly record struct SortingSettings(Camera Camera, SortingCriteria Criteria);

/// <summary>How renderers are drawn: with which passes, those that have one of the tags.</summary>
public record struct DrawingSettings(IReadOnlyList<ShaderTag> Tags, SortingSettings Sorting)
{
    /// <summary>No effect: there are no lights, probes or light maps.</summary>
    public PerObjectData PerObjectData { get; set; }

    /// <summary>No effect: small meshes are joined by instancing, not on the processor.</summary>
    public bool UsesDynamicBatching { get; set; }

    /// <summary>Neighbours that differ only in their own values go to the device together.</summary>
    public bool UsesInstancing { get; set; } = true;

    /// <summary>Draws everything in place of its own material.</summary>
    public Material? OverrideMaterial { get; set; }

    public int OverridePass { get; set; }
}

/// <summary>Which renderers take part.</summary>
public record struct FilteringSettings(RenderQueueRange Queues)
{
    public int LayerMask { get; set; } = -1;

    public uint RenderingLayerMask { get; set; } = uint.MaxValue;
}

/// <summary>All that makes a renderer list.</summary>
public record struct RendererListSettings(CullingResults Culling, DrawingSettings Drawing, FilteringSettings Filtering);
