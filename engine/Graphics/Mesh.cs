using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Assets;

namespace Engine.Graphics;

/// <summary>What a vertex may carry. Shaders read each under its name here.</summary>
internal enum MeshStream
{
    Position,
    Normal,
    Tangent,
    Color,
    TexCoord0,
    TexCoord1,
    TexCoord2,
    BoneWeights,
}

/// <summary>A shape of triangles, in one or more parts with a material each.</summary>
public sealed class Mesh : EngineObject
{
    private readonly byte[]?[] m_Streams = new byte[Enum.GetValues<MeshStream>().Length][];
    private readonly List<int[]> m_Triangles = [];

    public int VertexCount { get; private set; }

    public Bounds Bounds { get; set; }

    /// <summary>Parts that are added are empty.</summary>
    public int SubMeshCount
    {
        get => m_Triangles.Count;
        set
        {
            m_Triangles.RemoveRange(Math.Min(value, m_Triangles.Count), Math.Max(0, m_Triangles.Count - value));
            while (m_Triangles.Count < value)
            {
                m_Triangles.Add([]);
            }

            AreTrianglesChanged = true;
        }
    }

    internal GpuMesh? Gpu { get; set; }

    internal bool AreTrianglesChanged { get; set; }

    /// <summary>One bit for each stream that differs from the device's copy.</summary>
    internal int ChangedStreams { get; set; }

    /// <summary>
    /// The positions decide how many vertices there are. With fewer than before, the triangles must be set anew.
    /// The bounds are left as they are.
    /// </summary>
    public void SetPositions(ReadOnlySpan<Vector3> values)
    {
        if (values.Length < VertexCount)
        {
            CollectionsMarshal.AsSpan(m_Triangles).Fill([]);
            AreTrianglesChanged = true;
        }

        VertexCount = values.Length;
        Set(MeshStream.Position, values);
    }

    public void SetNormals(ReadOnlySpan<Vector3> values) => Set(MeshStream.Normal, values);

    public void SetTangents(ReadOnlySpan<Vector4> values) => Set(MeshStream.Tangent, values);

    public void SetColors(ReadOnlySpan<Color32> values) => Set(MeshStream.Color, values);

    /// <param name="channel">0 to 2.</param>
    /// <param name="values">One for each vertex.</param>
    public void SetTexCoords(int channel, ReadOnlySpan<Vector2> values)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan((uint)channel, 2u, nameof(channel));
        Set(MeshStream.TexCoord0 + channel, values);
    }

    public void SetBoneWeights(ReadOnlySpan<BoneWeight> values) => Set(MeshStream.BoneWeights, values);

    /// <param name="subMesh">Which part; there must be one.</param>
    /// <param name="indices">Three vertices for each triangle.</param>
    public void SetTriangles(int subMesh, ReadOnlySpan<int> indices)
    {
        foreach (int index in indices)
        {
            if ((uint)index >= (uint)VertexCount)
            {
                throw new ArgumentOutOfRangeException(nameof(indices), index, $"Mesh '{Name}' has {VertexCount} vertices.");
            }
        }

        m_Triangles[subMesh] = indices.ToArray();
        AreTrianglesChanged = true;
    }

    public void RecalculateBounds() => Bounds = Bounds.Around(MemoryMarshal.Cast<byte, Vector3>(GetStream(MeshStream.Position)));

    internal ReadOnlySpan<byte> GetStream(MeshStream stream) => m_Streams[(int)stream];

    /// <summary>Whether the stream has a value for every vertex; otherwise the device would read past its end.</summary>
    internal bool HasAll(MeshStream stream) => VertexCount > 0 && GetStream(stream).Length >= VertexCount * SizeOf(stream);

    /// <summary>How many bytes a vertex has in a stream.</summary>
    internal static int SizeOf(MeshStream stream) => stream switch
    {
        MeshStream.Position or MeshStream.Normal => 12,
        MeshStream.Tangent => 16,
        MeshStream.Color => 4,
        MeshStream.BoneWeights => 32,
        _ => 8,
    };

    internal ReadOnlySpan<int> GetTriangles(int subMesh) => m_Triangles[subMesh];

    protected override void OnDestroy()
    {
        Gpu?.Release();
        Gpu = null;
    }

    private void Set<T>(MeshStream stream, ReadOnlySpan<T> values) where T : unmanaged
    {
        ReadOnlySpan<byte> bytes = MemoryMarshal.AsBytes(values);
        ref byte[]? kept = ref m_Streams[(int)stream];
        if (kept?.Length == bytes.Length)
        {
            bytes.CopyTo(kept);
        }
        else
        {
            kept = bytes.ToArray();
        }

        ChangedStreams |= 1 << (int)stream;
    }

    [AssetReader(".mesh.json")]
    private static Task<Mesh> Read(AssetFile file) => MeshFile.Read(file);
}
