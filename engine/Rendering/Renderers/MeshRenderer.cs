/*
 * Gives the base renderer the mesh and bounds of the MeshFilter on the same object; the filter
 * found is kept, and looked up again only when it is no longer alive.
 */
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws the mesh of the filter beside it.</summary>
[Requires(typeof(MeshFilter))]
public sealed class MeshRenderer : Renderer
{
    private MeshFilter? m_Filter;

    internal override Mesh? DrawnMesh
    {
        get
        {
            if (!m_Filter.IsAlive())
            {
                m_Filter = GetComponent<MeshFilter>();
            }

            return m_Filter?.SharedMesh;
        }
    }

    protected override Bounds LocalBounds => DrawnMesh?.Bounds ?? default;
}
