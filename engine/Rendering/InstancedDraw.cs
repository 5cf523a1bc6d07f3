using System.Numerics;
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

/// <summary>A queued instanced draw. It holds copies, so its submitter may go on with its own arrays.</summary>
internal sealed class InstancedDraw
{
    private readonly PropertyBlock m_Properties = new();
    private Matrix4x4[] m_Places = [];

    public InstancedDrawSettings Settings { get; private set; }

    public Mesh Mesh { get; private set; } = null!;

    public int SubMesh { get; private set; }

    public ReadOnlyMemory<Matrix4x4> Places { get; private set; }

    public PropertyBlock Properties => m_Properties;

    public long Order { get; set; }

    public void Fill(in InstancedDrawSettings settings, Mesh mesh, int subMesh, ReadOnlySpan<Matrix4x4> places)
    {
        Settings = settings with { Properties = null };
        Mesh = mesh;
        SubMesh = subMesh;
        if (m_Places.Length < places.Length)
        {
            m_Places = new Matrix4x4[Math.Max(places.Length, m_Places.Length * 2)];
        }
        places.CopyTo(m_Places);
        Places = m_Places.AsMemory(0, places.Length);
        m_Properties.Clear();
        if (settings.Properties is { } given)
        {
            m_Properties.CopyFrom(given);
        }
    }
}
