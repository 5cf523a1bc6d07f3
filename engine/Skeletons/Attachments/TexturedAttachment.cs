using System.Numerics;

namespace Engine.Skeletons;

/// <summary>An attachment that is drawn: triangles with a picture, or with a sequence of pictures.</summary>
public abstract class TexturedAttachment(string name, Vector2[] vertices, int[] triangles) : Attachment(name)
{
    public required Color Color { get; init; }

    /// <summary>More than one make a sequence.</summary>
    public required IReadOnlyList<AttachmentPicture> Pictures { get; init; }

    /// <summary>How fast a sequence goes round while an animation plays.</summary>
    public required float PicturesPerSecond { get; init; }

    /// <summary>In the space of the slot's bone, in the setup pose.</summary>
    public ReadOnlySpan<Vector2> LocalVertices => vertices;

    public int VertexCount => vertices.Length;

    public ReadOnlySpan<int> Triangles => triangles;

    /// <summary>The picture that the slot shows now.</summary>
    public AttachmentPicture PictureFor(Slot slot)
    {
        // A frame's time has rounding errors, and may fall just short of the next picture's start.
        const double Tolerance = 0.001;
        return Pictures.Count == 1
            ? Pictures[0]
            : Pictures[(int)(Math.Max(0, ((double)slot.Skeleton.Time * PicturesPerSecond) + Tolerance) % Pictures.Count)];
    }

    /// <summary>Writes <see cref="VertexCount"/> positions in the skeleton's space.</summary>
    public virtual void ComputeWorldVertices(Slot slot, Span<Vector2> world)
    {
        Matrix3x2 bone = slot.Bone.World;
        for (int i = 0; i < vertices.Length; i++)
        {
            world[i] = Vector2.Transform(vertices[i], bone);
        }
    }
}
