using System.Numerics;

namespace Engine.Graphics;

/// <summary>A box along the axes.</summary>
public readonly record struct Bounds(Vector3 Center, Vector3 Extents)
{
    /// <summary>The smallest box around all points; without a point, an empty one at the origin.</summary>
    public static Bounds Around(ReadOnlySpan<Vector3> points)
    {
        if (points.IsEmpty)
        {
            return default;
        }

        Vector3 min = points[0];
        Vector3 max = min;
        foreach (Vector3 point in points)
        {
            min = Vector3.Min(min, point);
            max = Vector3.Max(max, point);
        }

        return new Bounds((min + max) / 2, (max - min) / 2);
    }

    /// <summary>The smallest box around this one after a transformation.</summary>
    public Bounds Transform(in Matrix4x4 matrix)
    {
        Vector3 extents = (Vector3.Abs(new Vector3(matrix.M11, matrix.M12, matrix.M13)) * Extents.X)
            + (Vector3.Abs(new Vector3(matrix.M21, matrix.M22, matrix.M23)) * Extents.Y)
            + (Vector3.Abs(new Vector3(matrix.M31, matrix.M32, matrix.M33)) * Extents.Z);
        return new Bounds(Vector3.Transform(Center, matrix), extents);
    }
}
