using Engine.Graphics;

namespace Engine.Skeletons;

/// <summary>A run of slots in draw order that share a material.</summary>
public record struct SubmeshInstruction(SkeletonPose Skeleton, Material? Material, int StartSlot, int FirstVertex)
{
    /// <summary>The first position in the draw order that doesn't belong to it.</summary>
    public int EndSlot { get; set; }

    public int RawVertexCount { get; set; }

    /// <summary>In indices, three for a triangle.</summary>
    public int RawTriangleCount { get; set; }

    /// <summary>A separator ended it, whatever material follows. Setting it has no effect on the mesh.</summary>
    public bool ForceSeparate { get; set; }

    public bool HasAdditiveSlot { get; set; }

    public bool HasClipping { get; set; }

    /// <summary>Where in the draw order a clipping began before its first slot, or -1. Setting it has no effect on the mesh.</summary>
    public int PreActiveClippingSource { get; set; } = -1;

    /// <summary>Extends the submesh by the next slot of the draw order, with the attachment that it shows, if any.</summary>
    public void Add(Slot slot, Attachment? attachment)
    {
        EndSlot++;
        HasAdditiveSlot |= slot.IsAdditive;
        HasClipping |= attachment is ClippingAttachment;
        if (attachment is TexturedAttachment drawn)
        {
            RawVertexCount += drawn.VertexCount;
            RawTriangleCount += drawn.Triangles.Length;
        }
    }
}
