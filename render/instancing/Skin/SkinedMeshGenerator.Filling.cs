/*
 * Hands the arrays of the last build to a mesh and derives bounds and tangents from them. The
 * arrays are filled by BuildMeshWithArrays, so these methods need a finished build. FillVertexData
 * goes first and FillTriangles next, since the indices refer to those vertices. FillLateVertexData
 * works out tangents from the generator's own positions, texture coordinates and triangles, using
 * the static SolveTangents2D helpers in the order size, triangles, buffer.
 */
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine.Graphics;
using Engine.Skeletons;

namespace Skeleton.Gpu;

public partial class SkinedMeshGenerator
{
    public static void SolveTangents2DEnsureSize(
        [NotNull] ref Vector4[]? tangentBuffer, [NotNull] ref Vector2[]? tempTanBuffer, int vertexCount, int vertexBufferLength)
    {
        // The tangents go to the mesh whole, so their length must equal that of the vertex array
        // exactly. The scratch buffer stays internal and only has to be large enough, with two
        // entries per vertex.
        if (tangentBuffer == null || tangentBuffer.Length != vertexBufferLength)
        {
            tangentBuffer = new Vector4[vertexBufferLength];
        }

        if (tempTanBuffer == null || tempTanBuffer.Length < 2 * vertexCount)
        {
            tempTanBuffer = new Vector2[2 * vertexCount];
        }
    }

    public static void SolveTangents2DTriangles(
        Vector2[] tempTanBuffer, int[] triangles, int triangleCount, Vector3[] vertices, Vector2[] uvs, int vertexCount) =>
        FlatTangents.FindDirections(tempTanBuffer, triangles.AsSpan(0, triangleCount), vertices, uvs, vertexCount);

    public static void SolveTangents2DBuffer(Vector4[] tangents, Vector2[] tempTanBuffer, int vertexCount) =>
        FlatTangents.FromDirections(tangents, tempTanBuffer, vertexCount);

    public Bounds GetMeshBounds()
    {
        // After Begin the minimum stays at positive infinity until a vertex is added. Without this
        // exit, adding the infinite half size to it would give NaN.
        if (float.IsInfinity(meshBoundsMin.X))
        {
            return default;
        }

        // Bounds takes a centre and half sizes: corners (-1, 0) and (3, 2) give half (2, 1) and
        // centre (1, 1).
        Vector2 half = (meshBoundsMax - meshBoundsMin) * 0.5f;
        return new Bounds(new Vector3(meshBoundsMin + half, 0), new Vector3(half, meshBoundsThickness / 2));
    }

    /// <summary>The mesh gets the whole arrays, so it has as many vertices as the largest build so far.</summary>
    public void FillVertexData(Mesh mesh)
    {
        int length = vertexBuffer.Items.Length;
        // Entries past Count may still hold positions from a larger build, so they are zeroed
        // before the whole array is passed on.
        vertexBuffer.Items.AsSpan(vertexBuffer.Count).Clear();
        mesh.SetPositions(vertexBuffer.Items);
        mesh.SetTexCoords(0, uvBuffer.Items);
        mesh.SetColors(colorBuffer.Items);
        mesh.SetBoneWeights(boneWeights.Items);
        mesh.Bounds = GetMeshBounds();
        if (settings.addNormals)
        {
            // Normals are the same for each vertex, so the array is rebuilt only when it is null
            // or its length no longer matches.
            if (normals?.Length != length)
            {
                normals = [.. Enumerable.Repeat(new Vector3(0, 0, -1), length)];
            }

            mesh.SetNormals(normals);
        }

        if (settings.tintBlack && uv2 != null && uv3 != null)
        {
            // The build set these counts to its own vertex total; they are raised here to cover
            // the whole position array.
            uv2.Count = uv3.Count = length;
            mesh.SetTexCoords(1, uv2.Items);
            mesh.SetTexCoords(2, uv3.Items);
        }
    }

    public void FillTriangles(Mesh mesh)
    {
        mesh.SubMeshCount = submeshes.Count;
        for (int i = 0; i < submeshes.Count; i++)
        {
            mesh.SetTriangles(i, submeshes.Items[i].Span);
        }
    }

    public void FillLateVertexData(Mesh mesh)
    {
        if (!settings.calculateTangents)
        {
            return;
        }

        int count = vertexBuffer.Count;
        SolveTangents2DEnsureSize(ref tangents, ref tempTanBuffer, count, vertexBuffer.Items.Length);
        // Vertex indices run on across submeshes, so one scratch buffer serves them all and the
        // tangents are derived once, after the last.
        foreach (GrowingList<int> triangles in submeshes.Span)
        {
            SolveTangents2DTriangles(tempTanBuffer, triangles.Items, triangles.Count, vertexBuffer.Items, uvBuffer.Items, count);
        }

        SolveTangents2DBuffer(tangents, tempTanBuffer, count);
        mesh.SetTangents(tangents);
    }
}
