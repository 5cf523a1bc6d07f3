using System.Numerics;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>What a camera can see.</summary>
public readonly record struct CullingParameters(Camera Camera, Matrix4x4 ViewProjection, int LayerMask)
{
    /// <summary>
    /// The camera whose target and viewport are drawn into. A camera that is its own host clears to its background first.
    /// </summary>
    public Camera Host { get; init; } = Camera;

    /// <summary>Whether any of a box may be in view.</summary>
    internal bool Sees(in Bounds bounds)
    {
        Matrix4x4 m = ViewProjection;
        var w = new Vector4(m.M14, m.M24, m.M34, m.M44);
        return Reaches(w + new Vector4(m.M11, m.M21, m.M31, m.M41), bounds)
            && Reaches(w - new Vector4(m.M11, m.M21, m.M31, m.M41), bounds)
            && Reaches(w + new Vector4(m.M12, m.M22, m.M32, m.M42), bounds)
            && Reaches(w - new Vector4(m.M12, m.M22, m.M32, m.M42), bounds)
            && Reaches(w + new Vector4(m.M13, m.M23, m.M33, m.M43), bounds)
            && Reaches(w - new Vector4(m.M13, m.M23, m.M33, m.M43), bounds);
    }

    // Whether the box has a part on the inner side of a plane.
    private static bool Reaches(Vector4 plane, in Bounds bounds)
    {
        var normal = new Vector3(plane.X, plane.Y, plane.Z);
        return Vector3.Dot(normal, bounds.Center) + Vector3.Dot(Vector3.Abs(normal), bounds.Extents) + plane.W >= 0;
    }
}
