/*
 * Has a camera draw into a texture and shows that texture on a flat rectangle. OnCreate makes the
 * texture, the mesh and the material, and hands them to the camera, the mesh filter and the
 * renderer. OnDestroy destroys the three, which belong to this component.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Rendering;

namespace GameApp;

/// <summary>A board in the world that shows what a camera sees elsewhere.</summary>
[Requires(typeof(MeshRenderer))]
internal sealed class LiveBoard : Component
{
    [Stored("camera")]
    private Camera? m_Camera;

    /// <summary>In units of the world.</summary>
    [Stored("size")]
    private Vector2 m_Size = Vector2.One;

    [Stored("texelsPerUnit")]
    private float m_TexelsPerUnit = 200;

    private RenderTexture? m_Picture;
    private Material? m_Material;
    private Mesh? m_Mesh;

    protected override void OnCreate()
    {
        // A board of 2 by 1 units at 200 texels gets a texture of 400 by 200, so the picture keeps
        // the board's shape.
        Vector2 texels = m_Size * m_TexelsPerUnit;
        m_Picture = new RenderTexture((int)texels.X, (int)texels.Y) { Name = Name };
        m_Camera!.TargetTexture = m_Picture;

        Vector2 half = m_Size / 2;
        m_Mesh = new Mesh { Name = Name, SubMeshCount = 1 };
        m_Mesh.SetPositions([new(-half.X, -half.Y, 0), new(half.X, -half.Y, 0), new(-half.X, half.Y, 0), new(half.X, half.Y, 0)]);
        m_Mesh.SetTexCoords(0, [new(0, 0), new(1, 0), new(0, 1), new(1, 1)]);
        // The two triangles share the diagonal from corner 1 to corner 2 and wind the same way, so
        // that both face the same side.
        m_Mesh.SetTriangles(0, [0, 1, 2, 2, 1, 3]);
        m_Mesh.RecalculateBounds();
        GetComponent<MeshFilter>()!.SharedMesh = m_Mesh;
        m_Material = new Material(Resources.Load<Shader>("shaders/Opaque")!) { Texture = m_Picture };
        GetComponent<MeshRenderer>()!.SharedMaterial = m_Material;
    }

    protected override void OnDestroy()
    {
        m_Picture?.Destroy();
        m_Material?.Destroy();
        m_Mesh?.Destroy();
    }
}
