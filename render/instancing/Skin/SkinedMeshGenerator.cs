/*
 * Turns a skeleton's pose into vertex, colour, weight and index arrays that are kept and reused
 * between builds. GenerateSingleSubmeshInstruction lists what to draw; Begin then resets the
 * state, and BuildMeshWithArrays sizes the arrays and walks the submeshes. For each drawn slot,
 * AddSubmesh has AddVertices and AddColors write a run of vertices starting at a running index,
 * then writes triangles offset by that index. Begin must come before each build, because the build
 * only widens the bounds and does not reset them.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Graphics;
using Engine.Skeletons;

namespace Skeleton.Gpu;

/// <summary>Builds a skeleton's mesh as it stands now, with the bones that move each vertex, for a shader to skin.</summary>
public partial class SkinedMeshGenerator
{
    /// <summary>
    /// The limits start inverted, so the first vertex becomes both minimum and maximum.
    /// </summary>
    private const float BoundsMinDefault = float.PositiveInfinity;
    private const float BoundsMaxDefault = float.NegativeInfinity;

    public Settings settings = Settings.Default;

    private readonly GrowingList<Vector3> vertexBuffer = new(4);
    private readonly GrowingList<Vector2> uvBuffer = new(4);
    private readonly GrowingList<Color32> colorBuffer = new(4);
    private readonly GrowingList<BoneWeight> boneWeights = new(4);
    private Vector2 meshBoundsMin;
    private Vector2 meshBoundsMax;
    private float meshBoundsThickness;
    /// <summary>
    /// Scratch for one attachment's world positions, two floats per vertex. It grows on demand and
    /// is overwritten by the next attachment.
    /// </summary>
    private float[] tempVerts = new float[8];
    /// <summary>
    /// Scratch that BuildWeights fills and returns; its contents last only until the next call.
    /// </summary>
    private BoneWeight[] tempWeights = new BoneWeight[8];
    private Vector3[]? normals;
    private Vector4[]? tangents;
    private Vector2[]? tempTanBuffer;
    private GrowingList<Vector2>? uv2;
    private GrowingList<Vector2>? uv3;
    /// <summary>
    /// Index lists stay in Items when Count shrinks, so later builds can take them up again.
    /// </summary>
    private readonly GrowingList<GrowingList<int>> submeshes = new(1) { Count = 1, Items = { [0] = new(6) } };

    // X is the bone's index, Y its weight.
    private readonly List<Vector2> weightCalCache = new(8);

    // A region's corners as they become vertices: bottom left, bottom right, top left, top right.
    private static ReadOnlySpan<int> RegionCorners => [0, 3, 1, 2];

    /// <summary>
    /// Indices into the reordered corners: bottom left, top left, bottom right, then top left, top
    /// right, bottom right. Changing RegionCorners means changing these too.
    /// </summary>
    private static ReadOnlySpan<int> RegionTriangles => [0, 2, 1, 2, 3, 1];

    /// <summary>Puts all slots into one submesh, also those of inactive bones. Without a material, the last picture's is taken.</summary>
    public static void GenerateSingleSubmeshInstruction(RenderInstruction instructionOutput, SkeletonPose skeleton, Material? material)
    {
        instructionOutput.Clear();
        var submesh = new SubmeshInstruction(skeleton, material, 0, 0);
        foreach (Slot slot in skeleton.DrawOrder)
        {
            var shown = new ShownAttachment(slot, slot.Attachment);
            instructionOutput.Attachments.Add(shown);
            submesh.Add(slot, shown.Attachment);
            if (material == null && shown.Picture != null)
            {
                submesh.Material = shown.Picture.Page.Material;
            }
        }

        // Added only after the loop, when the slots have been counted in and the material is
        // settled.
        instructionOutput.Add(submesh);
    }

    /// <summary>
    /// Returns the live array, not a copy. It can be longer than the vertex count, and a later
    /// build writes into it or replaces it with a larger one.
    /// </summary>
    public Vector2[] GetUVBuffer() => uvBuffer.Items;

    public Color32[] GetColorBuffer() => colorBuffer.Items;

    /// <summary>
    /// Empties the lists but keeps their arrays, and inverts the bounds so that the next build
    /// measures only its own vertices.
    /// </summary>
    public void Begin()
    {
        vertexBuffer.Count = colorBuffer.Count = uvBuffer.Count = boneWeights.Count = 0;
        meshBoundsMin = new Vector2(BoundsMinDefault);
        meshBoundsMax = new Vector2(BoundsMaxDefault);
        meshBoundsThickness = 0;
        submeshes.Count = 1;
    }

    /// <summary>
    /// Sizes the arrays first, because the steps below write by index and do not append.
    /// RawVertexCount therefore has to cover the vertices of each drawn attachment, and
    /// RawTriangleCount the indices of its submesh.
    /// </summary>
    public void BuildMeshWithArrays(RenderInstruction instruction)
    {
        int total = instruction.RawVertexCount;
        vertexBuffer.Count = uvBuffer.Count = colorBuffer.Count = boneWeights.Count = total;
        // AddColors writes to both lists without a null check. It runs only inside a submesh, so
        // creating them under this condition is enough.
        if (settings.tintBlack && instruction.Submeshes.Count > 0)
        {
            (uv2 ??= new(total)).Count = total;
            (uv3 ??= new(total)).Count = total;
        }

        submeshes.Count = instruction.Submeshes.Count;
        int firstVertex = 0;
        for (int i = 0; i < submeshes.Count; i++)
        {
            SubmeshInstruction submesh = instruction.Submeshes[i];
            GrowingList<int> triangles = submeshes.Items[i] ??= new(submesh.RawTriangleCount);
            triangles.Count = submesh.RawTriangleCount;
            // Clears indices that a larger build left behind the used part.
            triangles.Items.AsSpan(triangles.Count).Clear();
            // Vertices are numbered through all submeshes: if the first one takes 8, the second
            // starts at 8.
            firstVertex = AddSubmesh(submesh, triangles.Span, firstVertex);
        }

        // Depth grows with draw order position, so the last submesh's end gives the thickness: a
        // spacing of 0.1 and an end of 10 give 1.
        meshBoundsThickness = instruction.Submeshes is [.., var last] ? settings.zSpacing * last.EndSlot : 0;
    }

    /// <returns>The first vertex after it.</returns>
    private int AddSubmesh(in SubmeshInstruction submesh, Span<int> triangles, int firstVertex)
    {
        int written = 0;
        for (int position = submesh.StartSlot; position < submesh.EndSlot; position++)
        {
            Slot slot = submesh.Skeleton.DrawOrder[position];
            // An undrawn slot takes no vertices or indices, but its position still counts, which
            // leaves a gap in depth.
            if (slot.Drawn is not { } attachment)
            {
                continue;
            }

            AddVertices(slot, attachment, firstVertex, settings.zSpacing * position);
            AddColors(slot, attachment, firstVertex);
            foreach (int index in attachment is RegionAttachment ? RegionTriangles : attachment.Triangles)
            {
                // Attachment indices start at 0, so they are shifted to the attachment's run: a
                // region at vertex 8 gives 8, 10, 9, 10, 11, 9.
                triangles[written++] = firstVertex + index;
            }

            firstVertex += attachment.VertexCount;
        }

        return firstVertex;
    }

    private void AddVertices(Slot slot, TexturedAttachment attachment, int first, float z)
    {
        int count = attachment.VertexCount;
        if (tempVerts.Length < 2 * count)
        {
            tempVerts = new float[2 * count];
        }

        // A view of the same memory as pairs, without a copy: 8 floats hold 4 positions.
        Span<Vector2> world = MemoryMarshal.Cast<float, Vector2>(tempVerts.AsSpan());
        attachment.ComputeWorldVertices(slot, world);
        ReadOnlySpan<Vector2> uvs = attachment.PictureFor(slot).Uvs;
        for (int i = 0; i < count; i++)
        {
            // Position and texture coordinate are read with the same source index, so each corner
            // keeps its own part of the picture when a region is reordered.
            int source = attachment is RegionAttachment ? RegionCorners[i] : i;
            vertexBuffer.Items[first + i] = new Vector3(world[source], z);
            uvBuffer.Items[first + i] = uvs[source];
            meshBoundsMin = Vector2.Min(meshBoundsMin, world[source]);
            meshBoundsMax = Vector2.Max(meshBoundsMax, world[source]);
        }

        if (attachment is MeshAttachment mesh)
        {
            // The result is shared scratch with room to spare, so just this attachment's entries
            // are copied out at once.
            Array.Copy(BuildWeights(mesh, slot), 0, boneWeights.Items, first, count);
        }
        else
        {
            Array.Fill(boneWeights.Items, StiffOn(slot), first, count);
        }
    }

    private void AddColors(Slot slot, TexturedAttachment attachment, int first)
    {
        int count = attachment.VertexCount;
        // Additive slots keep their alpha only when both settings are on.
        bool additiveKeepsAlpha = settings.tintBlack && settings.canvasGroupTintBlack;
        // The colour depends on slot and attachment, not on the vertex, so one value fills the
        // whole run.
        Array.Fill(colorBuffer.Items, VertexColors.Light(slot, attachment, settings.pmaVertexColors, additiveKeepsAlpha), first, count);
        if (settings.tintBlack)
        {
            (Vector2 redGreen, Vector2 blueAlpha) = VertexColors.Dark(slot, attachment, settings.pmaVertexColors);
            Array.Fill(uv2!.Items, redGreen, first, count);
            Array.Fill(uv3!.Items, blueAlpha, first, count);
        }
    }

    /// <summary>
    /// Binds a vertex fully to the slot's bone; the other three influences stay at bone 0 with
    /// weight 0.
    /// </summary>
    private static BoneWeight StiffOn(Slot slot) => new() { Bone0 = slot.Bone.Index, Weights = Vector4.UnitX };

    /// <summary>Keeps the four heaviest bones of each vertex, with their weights as they are.</summary>
    private BoneWeight[] BuildWeights(MeshAttachment meshAttachment, Slot slot)
    {
        if (tempWeights.Length < 2 * meshAttachment.VertexCount)
        {
            tempWeights = new BoneWeight[2 * meshAttachment.VertexCount];
        }

        // Without weights each vertex follows the slot's bone, so no per-vertex data is read.
        if (!meshAttachment.IsWeighted)
        {
            Array.Fill(tempWeights, StiffOn(slot));
            return tempWeights;
        }

        ReadOnlySpan<int> bones = meshAttachment.Bones;
        // Bones is a run of records: a bone count, then that many bone indices. Influences has one
        // entry per index, with the weight in Z. For bones 2, 5, 7, 1, 5, vertex 0 takes bones 5
        // and 7 with influences 0 and 1, and vertex 1 takes bone 5 with influence 2. The two
        // cursors move separately because counts have no influence.
        for (int vertex = 0, next = 0, influence = 0; next < bones.Length; vertex++)
        {
            weightCalCache.Clear();
            for (int left = bones[next++]; left > 0; left--)
            {
                weightCalCache.Add(new Vector2(bones[next++], meshAttachment.Influences[influence++].Z));
            }

            // Sorting by falling weight matters only when some bones must be dropped; up to four
            // are all kept in their given order.
            if (weightCalCache.Count > 4)
            {
                weightCalCache.Sort(static (a, b) => b.Y.CompareTo(a.Y));
            }

            // Pads to four entries with bone 0 at weight 0, which adds nothing to the skinning but
            // lets the code below read four entries.
            while (weightCalCache.Count < 4)
            {
                weightCalCache.Add(Vector2.Zero);
            }

            tempWeights[vertex] = new BoneWeight
            {
                Weights = new Vector4(weightCalCache[0].Y, weightCalCache[1].Y, weightCalCache[2].Y, weightCalCache[3].Y),
                Bone0 = (int)weightCalCache[0].X,
                Bone1 = (int)weightCalCache[1].X,
                Bone2 = (int)weightCalCache[2].X,
                Bone3 = (int)weightCalCache[3].X,
            };
        }

        return tempWeights;
    }
}
