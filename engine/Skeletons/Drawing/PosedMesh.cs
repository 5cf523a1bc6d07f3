/*
 * Turns a render instruction and a posed skeleton into the vertex and index data of one mesh. Each
 * update recomputes positions and colours, while triangles and picture coordinates are rebuilt
 * only when the instruction's geometry differs from the one recorded in the target. Both passes
 * lay attachments out one after another in draw order, so their vertex offsets must agree. The
 * buffers are kept between updates and may be longer than the current vertex count, which is why
 * they are sliced before they go to the mesh.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Engine.Skeletons;

/// <summary>A skeleton's mesh whose vertices the processor places anew for each frame.</summary>
internal sealed class PosedMesh
{
    /// <summary>
    /// Holds the indices of all submeshes in a row and outlives the update, since tangents are
    /// recalculated from it even when the geometry is unchanged.
    /// </summary>
    private readonly List<int> m_Triangles = [];
    /// <summary>
    /// Scratch space that each attachment overwrites from index 0.
    /// </summary>
    private Vector2[] m_Flat = [];
    private Vector3[] m_Positions = [];
    private Vector3[] m_Normals = [];
    private Vector4[] m_Tangents = [];
    private Vector2[] m_Directions = [];
    private Vector2[] m_Uvs = [];
    private Color32[] m_Colors = [];
    private Vector2[] m_DarkRedGreen = [];
    private Vector2[] m_DarkBlueAlpha = [];

    public SmartMesh Target { get; } = new();

    /// <returns>Whether the geometry has changed, and with it perhaps the materials.</returns>
    public bool Update(RenderInstruction instruction, SkeletonAnimation settings)
    {
        int count = instruction.RawVertexCount;
        Reserve(count);
        PlaceVertices(instruction, settings);
        Mesh mesh = Target.Mesh;
        mesh.SetPositions(m_Positions.AsSpan(0, count));
        mesh.SetColors(m_Colors.AsSpan(0, count));
        // With the setting off, the slice has length 0, so the mesh gets an empty span instead of
        // stale values.
        mesh.SetTexCoords(1, m_DarkRedGreen.AsSpan(0, settings.TintBlack ? count : 0));
        mesh.SetTexCoords(2, m_DarkBlueAlpha.AsSpan(0, settings.TintBlack ? count : 0));
        mesh.SetNormals(m_Normals.AsSpan(0, settings.AddNormals ? count : 0));
        mesh.RecalculateBounds();
        bool isChanged = !instruction.HasSameGeometry(Target.BuiltFrom);
        if (isChanged)
        {
            SetGeometry(instruction);
            Target.BuiltFrom.CopyFrom(instruction);
        }

        if (settings.CalculateTangents)
        {
            // Runs after SetGeometry, because it reads the triangles and UVs written there. With 4
            // vertices, the direction along v of vertex 1 lies at index 5.
            FlatTangents.FindDirections(m_Directions, CollectionsMarshal.AsSpan(m_Triangles), m_Positions, m_Uvs, count);
            FlatTangents.FromDirections(m_Tangents, m_Directions, count);
        }

        mesh.SetTangents(m_Tangents.AsSpan(0, settings.CalculateTangents ? count : 0));
        return isChanged;
    }

    private void Reserve(int count)
    {
        if (m_Positions.Length >= count)
        {
            return;
        }

        // New arrays lose the old UVs, which only SetGeometry writes, so growth relies on
        // HasSameGeometry reporting a change.
        m_Flat = new Vector2[count];
        m_Positions = new Vector3[count];
        // All normals are the same and are never written again.
        m_Normals = [.. Enumerable.Repeat(new Vector3(0, 0, -1), count)];
        m_Tangents = new Vector4[count];
        m_Directions = new Vector2[2 * count];
        m_Uvs = new Vector2[count];
        m_Colors = new Color32[count];
        m_DarkRedGreen = new Vector2[count];
        m_DarkBlueAlpha = new Vector2[count];
    }

    private void PlaceVertices(RenderInstruction instruction, SkeletonAnimation settings)
    {
        int first = 0;
        ReadOnlySpan<Slot> slots = instruction.Submeshes is [var submesh, ..] ? submesh.Skeleton.DrawOrder : [];
        for (int position = 0; position < slots.Length; position++)
        {
            Slot slot = slots[position];
            if (slot.Drawn is not { VertexCount: var count } attachment)
            {
                continue;
            }

            attachment.ComputeWorldVertices(slot, m_Flat);
            // Slots that draw nothing count too: with a spacing of 0.1, attachments at positions 0
            // and 2 get z 0 and 0.2.
            float z = settings.ZSpacing * position;
            for (int i = 0; i < count; i++)
            {
                m_Positions[first + i] = new Vector3(m_Flat[i], z);
            }

            Array.Fill(m_Colors, VertexColors.Light(slot, attachment, settings.PmaVertexColors), first, count);
            if (settings.TintBlack)
            {
                (Vector2 redGreen, Vector2 blueAlpha) = VertexColors.Dark(slot, attachment, settings.PmaVertexColors);
                Array.Fill(m_DarkRedGreen, redGreen, first, count);
                Array.Fill(m_DarkBlueAlpha, blueAlpha, first, count);
            }

            first += count;
        }
    }

    private void SetGeometry(RenderInstruction instruction)
    {
        Mesh mesh = Target.Mesh;
        mesh.SubMeshCount = instruction.Submeshes.Count;
        m_Triangles.Clear();
        for (int part = 0; part < instruction.Submeshes.Count; part++)
        {
            SubmeshInstruction submesh = instruction.Submeshes[part];
            int firstIndex = m_Triangles.Count;
            int first = submesh.FirstVertex;
            for (int position = submesh.StartSlot; position < submesh.EndSlot; position++)
            {
                if (instruction.Attachments[position] is (TexturedAttachment attachment, { } picture))
                {
                    picture.Uvs.CopyTo(m_Uvs.AsSpan(first));
                    foreach (int index in attachment.Triangles)
                    {
                        // Attachment indices start at 0, so they are shifted: with first at 4, the
                        // triangle 0, 1, 3 becomes 4, 5, 7.
                        m_Triangles.Add(first + index);
                    }

                    first += attachment.VertexCount;
                }
            }

            // Only the indices added for this submesh are passed on.
            mesh.SetTriangles(part, CollectionsMarshal.AsSpan(m_Triangles)[firstIndex..]);
        }

        mesh.SetTexCoords(0, m_Uvs.AsSpan(0, instruction.RawVertexCount));
    }
}
