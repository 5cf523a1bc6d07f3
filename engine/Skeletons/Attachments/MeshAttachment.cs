using System.Numerics;

namespace Engine.Skeletons;

/// <summary>A picture on triangles of its own. With weights, each vertex follows several bones, and the picture bends.</summary>
public sealed class MeshAttachment(string name, Vector2[] vertices, int[] triangles, int[] bones, Vector3[] influences)
    : TexturedAttachment(name, vertices, triangles)
{
    public bool IsWeighted => bones.Length > 0;

    /// <summary>For each vertex in turn, how many bones move it, and then their indices. Empty without weights.</summary>
    public ReadOnlySpan<int> Bones => bones;

    /// <summary>For each index in <see cref="Bones"/>, the vertex in that bone's space (X, Y) and the weight (Z).</summary>
    public ReadOnlySpan<Vector3> Influences => influences;

    public override void ComputeWorldVertices(Slot slot, Span<Vector2> world)
    {
        if (!IsWeighted)
        {
            base.ComputeWorldVertices(slot, world);
            return;
        }

        ReadOnlySpan<Bone> posed = slot.Skeleton.Bones;
        for (int vertex = 0, next = 0, influence = 0; next < bones.Length; vertex++)
        {
            Vector2 sum = default;
            for (int left = bones[next++]; left > 0; left--)
            {
                Vector3 local = influences[influence++];
                sum += Vector2.Transform(local.AsVector2(), posed[bones[next++]].World) * local.Z;
            }

            world[vertex] = sum;
        }
    }
}
