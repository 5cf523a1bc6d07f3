using System.Numerics;

namespace Engine.Skeletons;

/// <summary>Tangents of a flat mesh. The directions are two for each vertex: all those along u, then all those along v.</summary>
public static class FlatTangents
{
    /// <summary>A vertex that triangles share keeps the directions of the last.</summary>
    public static void FindDirections(
        Span<Vector2> directions, ReadOnlySpan<int> triangles, ReadOnlySpan<Vector3> positions, ReadOnlySpan<Vector2> uvs, int vertexCount)
    {
        for (int i = 0; i < triangles.Length; i += 3)
        {
            (int a, int b, int c) = (triangles[i], triangles[i + 1], triangles[i + 2]);
            Vector2 side1 = (positions[b] - positions[a]).AsVector2();
            Vector2 side2 = (positions[c] - positions[a]).AsVector2();
            Vector2 uv1 = uvs[b] - uvs[a];
            Vector2 uv2 = uvs[c] - uvs[a];
            float area = (uv1.X * uv2.Y) - (uv2.X * uv1.Y);
            float scale = area == 0 ? 0 : 1 / area;
            directions[a] = directions[b] = directions[c] = ((side1 * uv2.Y) - (side2 * uv1.Y)) * scale;
            Span<Vector2> alongV = directions[vertexCount..];
            alongV[a] = alongV[b] = alongV[c] = ((side2 * uv1.X) - (side1 * uv2.X)) * scale;
        }
    }

    public static void FromDirections(Span<Vector4> tangents, ReadOnlySpan<Vector2> directions, int vertexCount)
    {
        for (int i = 0; i < vertexCount; i++)
        {
            float length = directions[i].Length();
            Vector2 alongU = length > 0.00001f ? directions[i] / length : directions[i];
            Vector2 alongV = directions[vertexCount + i];
            tangents[i] = new Vector4(alongU, 0, alongU.Y * alongV.X > alongU.X * alongV.Y ? 1 : -1);
        }
    }
}
