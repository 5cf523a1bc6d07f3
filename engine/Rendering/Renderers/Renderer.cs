using System.Numerics;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Makes an object visible to the cameras that see its layer.</summary>
public abstract class Renderer : Component
{
    private static readonly Material?[] s_NoMaterial = [null];

    [Stored("materials")]
    private Material?[] m_SharedMaterials = s_NoMaterial;

    [Stored("sortingLayer")]
    private int m_SortingLayer;

    [Stored("priority")]
    private int m_Priority;

    [Stored("renderingLayerMask")]
    private uint m_RenderingLayerMask = 1;

    private Material?[]? m_OwnMaterials;

    /// <summary>Higher layers are drawn over lower ones, whatever their distance.</summary>
    public int SortingLayer { get => m_SortingLayer; set => m_SortingLayer = value; }

    /// <summary>Among transparent things of a layer and a queue, higher ones are drawn over lower ones.</summary>
    public int Priority { get => m_Priority; set => m_Priority = value; }

    public uint RenderingLayerMask { get => m_RenderingLayerMask; set => m_RenderingLayerMask = value; }

    /// <summary>The first one; other renderers may use the same.</summary>
    public Material? SharedMaterial
    {
        get => Materials is [var first, ..] ? first : null;
        set => SharedMaterials = [value];
    }

    /// <summary>One for each part of the mesh.</summary>
    public IReadOnlyList<Material?> SharedMaterials
    {
        get => Materials;
        set
        {
            m_SharedMaterials = [.. value];
            DropOwnMaterials();
        }
    }

    /// <summary>Copies that only this renderer uses, made when first asked for.</summary>
    public IReadOnlyList<Material?> OwnMaterials =>
        m_OwnMaterials ??= [.. m_SharedMaterials.Select(m => m.IsAlive() ? new Material(m) : null)];

    internal PropertyBlock? Properties { get; private set; }

    internal long Order { get; set; }

    internal Matrix4x4 ObjectToWorld { get; private set; }

    internal Bounds WorldBounds { get; private set; }

    internal Material?[] Materials => m_OwnMaterials ?? m_SharedMaterials;

    internal abstract Mesh? DrawnMesh { get; }

    /// <summary>Fills a block with the renderer's own values.</summary>
    public void GetProperties(PropertyBlock block)
    {
        if (Properties == null)
        {
            block.Clear();
        }
        else
        {
            block.CopyFrom(Properties);
        }
    }

    /// <summary>Takes a copy of the block's values in place of its own.</summary>
    public void SetProperties(PropertyBlock block)
    {
        EditProperties().Clear();
        Describe();
        EditProperties().SetAll(block);
    }

    /// <summary>Updates the cached matrix and bounds, which culling reads, from the transform.</summary>
    internal void Refresh()
    {
        Matrix4x4 place = Transform.LocalToWorld;
        ObjectToWorld = place;
        WorldBounds = LocalBounds.Transform(place);
    }

    protected abstract Bounds LocalBounds { get; }

    /// <summary>The renderer's own values, to be changed in place.</summary>
    protected PropertyBlock EditProperties() => Properties ??= new PropertyBlock();

    /// <summary>Sets the shader values that this kind of renderer always needs.</summary>
    private protected virtual void Describe()
    {
    }

    protected override void OnEnable() => World.Rendering.Add(this);

    protected override void OnDisable() => World.Rendering.Remove(this);

    protected override void OnDestroy() => DropOwnMaterials();

    private void DropOwnMaterials()
    {
        foreach (Material? material in m_OwnMaterials ?? [])
        {
            // One that was assigned back to the renderer lives on as a shared one.
            if (!m_SharedMaterials.Contains(material))
            {
                material?.Destroy();
            }
        }

        m_OwnMaterials = null;
    }
}
