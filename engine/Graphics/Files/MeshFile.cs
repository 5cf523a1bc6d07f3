/*
 * Turns a mesh's JSON form into a Mesh. Read fills a MeshFile and calls Build, which checks the
 * lists against each other, converts them and hands them to the mesh. Only positions and triangles
 * are required. ForEachVertex holds the optional lists to one entry per vertex, and Read adds the
 * file's key to the errors that Build raises.
 */
using System.Numerics;
using Engine.Assets;

namespace Engine.Graphics;

/// <summary>A mesh as JSON: lists with an entry for each vertex, and the triangles of each part.</summary>
internal sealed class MeshFile
{
    [Stored("positions")]
    private Vector3[]? m_Positions;

    [Stored("colors")]
    private Color[]? m_Colors;

    /// <summary>A list for each channel.</summary>
    [Stored("texCoords")]
    private Vector2[]?[]? m_TexCoords;

    /// <summary>Up to four pairs of bone and weight.</summary>
    [Stored("boneWeights")]
    private float[]?[]? m_BoneWeights;

    [Stored("triangles")]
    private int[]?[]? m_Triangles;

    /// <summary>Around the positions, unless given.</summary>
    [Stored("bounds")]
    private Box? m_Bounds;

    public static async Task<Mesh> Read(AssetFile file)
    {
        MeshFile stored = await StoredFile.Read(file, new MeshFile());
        try
        {
            // Build doesn't know the file, so its errors, and the argument errors of the mesh's
            // own setters, get the key below.
            return stored.Build();
        }
        catch (Exception e) when (e is FormatException or ArgumentException)
        {
            throw new FormatException($"{file.Key}: {e.Message}", e);
        }
    }

    private static Color32 ToBytes(Color color) => new(ToByte(color.R), ToByte(color.G), ToByte(color.B), ToByte(color.A));

    /// <summary>
    /// Values outside 0 to 1 are clamped first, since the cast alone would not saturate them: 2
    /// becomes 255, and 0.5 becomes 127.5, rounded to 128.
    /// </summary>
    private static byte ToByte(float value) => (byte)MathF.Round(Math.Clamp(value, 0, 1) * 255);

    private static BoneWeight ToWeight(float[]? pairs)
    {
        // Null fails this test as well. An empty list passes and gives a vertex that no bone
        // moves.
        if (pairs is not { Length: 0 or 2 or 4 or 6 or 8 })
        {
            throw new FormatException("A vertex has up to four pairs of bone and weight in \"boneWeights\".");
        }

        // Fills the missing pairs with zeros, in a copy that leaves the stored list alone: [3,
        // 0.75, 5, 0.25] becomes the bones 3, 5, 0, 0 with the weights 0.75, 0.25, 0, 0.
        Array.Resize(ref pairs, 8);
        return new BoneWeight
        {
            Bone0 = (int)pairs[0],
            Bone1 = (int)pairs[2],
            Bone2 = (int)pairs[4],
            Bone3 = (int)pairs[6],
            Weights = new Vector4(pairs[1], pairs[3], pairs[5], pairs[7]),
        };
    }

    private Mesh Build()
    {
        if (m_Positions == null || m_Triangles == null)
        {
            throw new FormatException("A mesh needs \"positions\" and \"triangles\".");
        }

        // The number of parts is set before SetTriangles fills them one by one below.
        var mesh = new Mesh { SubMeshCount = m_Triangles.Length };
        mesh.SetPositions(m_Positions);
        // The file gives a box's full size, while Bounds counts from the centre: a size of 4
        // becomes an extent of 2.
        mesh.Bounds = m_Bounds is { } box ? new Bounds(box.Center, box.Size / 2) : Bounds.Around(m_Positions);
        if (m_Colors != null)
        {
            mesh.SetColors(Array.ConvertAll(ForEachVertex(m_Colors, "colors"), ToBytes));
        }

        if (m_BoneWeights != null)
        {
            mesh.SetBoneWeights(Array.ConvertAll(ForEachVertex(m_BoneWeights, "boneWeights"), ToWeight));
        }

        foreach ((int channel, Vector2[]? values) in (m_TexCoords ?? []).Index())
        {
            // A channel given as null counts as an empty list, so it is an error as soon as the
            // mesh has vertices.
            mesh.SetTexCoords(channel, ForEachVertex(values ?? [], "texCoords"));
        }

        foreach ((int part, int[]? indices) in m_Triangles.Index())
        {
            // For null the comparison is false, so a missing list throws; an empty one passes and
            // makes a part without triangles.
            mesh.SetTriangles(part, indices?.Length % 3 == 0 ? indices : throw new FormatException("A triangle needs three vertices."));
        }

        return mesh;
    }

    /// <summary>
    /// Build has checked the positions for null before any call gets here.
    /// </summary>
    private T[] ForEachVertex<T>(T[] values, string name) => values.Length == m_Positions!.Length
        ? values
        : throw new FormatException($"There are {values.Length} \"{name}\" for {m_Positions.Length} vertices.");

    [Storable]
    private struct Box
    {
        [Stored("center")]
        public Vector3 Center;

        [Stored("size")]
        public Vector3 Size;
    }
}
