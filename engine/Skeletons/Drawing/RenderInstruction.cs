/*
 * Turns a skeleton's draw order into submeshes, runs of slots with one material, and records the
 * attachment and picture at each position. BuildSingleSubmesh and Build both start with Clear,
 * pass each slot through Record, and hand finished runs to Add, which keeps the totals.
 * ReplaceMaterials can then swap materials in the finished list without joining or splitting runs.
 * HasSameGeometry compares two instructions, and CopyFrom keeps the contents of one for a later
 * comparison.
 */
using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Engine.Skeletons;

/// <summary>What a skeleton's mesh is made of, apart from where the bones stand and what colours the slots have.</summary>
public sealed class RenderInstruction
{
    /// <summary>One for each position of the draw order.</summary>
    public List<ShownAttachment> Attachments { get; } = [];

    public List<SubmeshInstruction> Submeshes { get; } = [];

    /// <summary>
    /// The sum over the submeshes passed to Add. While Build runs, it is also the first vertex of
    /// the next submesh.
    /// </summary>
    public int RawVertexCount { get; set; }

    public bool HasClipping { get; set; }

    /// <summary>The promise that attachments and their order never change, which saves comparing them.</summary>
    public bool ImmutableTriangles { get; private set; }

    public void Clear()
    {
        Attachments.Clear();
        Submeshes.Clear();
        RawVertexCount = 0;
        HasClipping = false;
        ImmutableTriangles = false;
    }

    /// <summary>Puts all slots into one submesh, whatever pages they use.</summary>
    public void BuildSingleSubmesh(SkeletonPose skeleton, Material? material)
    {
        Clear();
        var submesh = new SubmeshInstruction(skeleton, material, 0, 0);
        foreach (Slot slot in skeleton.DrawOrder)
        {
            submesh.Add(slot, Record(slot).Attachment);
        }

        Add(submesh);
    }

    /// <summary>Begins a submesh wherever the material changes, and at each separator.</summary>
    public void Build(SkeletonPose skeleton, Dictionary<Slot, Material> slotMaterials, List<Slot> separators, bool immutableTriangles)
    {
        // Positions and first vertices are counted from the lists and totals below, so these must
        // start at zero.
        Clear();
        ImmutableTriangles = immutableTriangles;
        var submesh = new SubmeshInstruction(skeleton, null, 0, 0);
        int clippingSource = -1;
        foreach (Slot slot in skeleton.DrawOrder)
        {
            // Taken before Record adds an entry, so it is this slot's own position.
            int position = Attachments.Count;
            ShownAttachment shown = Record(slot);
            // A slot without a picture takes over the current material, so it can't cause a split
            // by itself.
            Material? material = shown.Picture is null ? submesh.Material
                : slotMaterials.TryGetValue(slot, out Material? custom) && custom.IsAlive() ? custom
                : shown.Picture.Page.Material;
            bool isSeparator = separators.Contains(slot);
            // A run without vertices goes on even at a separator, and the first slot with a
            // picture gives it its material at the end of the loop.
            if (submesh.RawVertexCount > 0 && (isSeparator || material != submesh.Material))
            {
                // Must come before the next submesh is made, which reads the new total: after two
                // slots of 4 vertices each, it starts at vertex 8.
                Add(submesh with { ForceSeparate = isSeparator });
                submesh = new SubmeshInstruction(skeleton, material, position, RawVertexCount)
                {
                    EndSlot = position,
                    PreActiveClippingSource = clippingSource,
                };
            }

            submesh.Material = material;
            submesh.Add(slot, shown.Attachment);
            // Updated only after a split, so a clipping that starts at this very slot doesn't
            // count as begun before the submesh.
            clippingSource = shown.Attachment is ClippingAttachment ? position : clippingSource;
        }

        Add(submesh);
    }

    /// <summary>Counts a finished submesh in; one without vertices isn't listed.</summary>
    public void Add(in SubmeshInstruction submesh)
    {
        HasClipping |= submesh.HasClipping;
        RawVertexCount += submesh.RawVertexCount;
        if (submesh.RawVertexCount > 0)
        {
            Submeshes.Add(submesh);
        }
    }

    public void ReplaceMaterials(Dictionary<Material, Material> overrides)
    {
        // Submeshes are structs, so only a reference into the list's own memory changes the stored
        // one. The list mustn't grow or shrink during the loop.
        foreach (ref SubmeshInstruction submesh in CollectionsMarshal.AsSpan(Submeshes))
        {
            if (submesh.Material != null && overrides.TryGetValue(submesh.Material, out Material? other) && other.IsAlive())
            {
                submesh.Material = other;
            }
        }
    }

    /// <summary>Whether both have the same triangles, pictures and materials.</summary>
    public bool HasSameGeometry(RenderInstruction other) =>
        Attachments.Count == other.Attachments.Count
        && CollectionsMarshal.AsSpan(Submeshes).SequenceEqual(CollectionsMarshal.AsSpan(other.Submeshes))
        && ((ImmutableTriangles && other.ImmutableTriangles)
            || CollectionsMarshal.AsSpan(Attachments).SequenceEqual(CollectionsMarshal.AsSpan(other.Attachments)));

    public void CopyFrom(RenderInstruction source)
    {
        // The entries are structs, so replacing materials in one instruction later leaves the
        // other as it is. The attachments and materials they refer to are shared.
        Clear();
        Attachments.AddRange(source.Attachments);
        Submeshes.AddRange(source.Submeshes);
        RawVertexCount = source.RawVertexCount;
        HasClipping = source.HasClipping;
        ImmutableTriangles = source.ImmutableTriangles;
    }

    private ShownAttachment Record(Slot slot)
    {
        // A slot on an inactive bone is still recorded, with nothing shown, so that list indices
        // stay equal to draw order positions.
        var shown = new ShownAttachment(slot, slot.Bone.IsActive ? slot.Attachment : null);
        Attachments.Add(shown);
        return shown;
    }
}
