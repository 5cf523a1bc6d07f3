/*
 * Keeps one instanced draw for RendererList to read, in storage that the next Fill overwrites, so
 * Places must not be held across it; Order is set apart from Fill.
 */
using System.Numerics;
using Engine.Graphics;

namespace Engine.Rendering;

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
        // Drops the reference to the submitter's block, whose values go into m_Properties below.
        Settings = settings with { Properties = null };
        Mesh = mesh;
        SubMesh = subMesh;
        // The array never shrinks and at least doubles when it grows: from 100, 120 places make it
        // 200, and 250 make it 250.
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
