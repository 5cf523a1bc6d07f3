using System.Numerics;
using Engine;

namespace Skeleton.Gpu;

/// <summary>A bone of a baked skeleton, at rest.</summary>
[Storable]
public struct BoneData
{
    [Stored]
    public string? name;

    [Stored]
    public int index;

    [Stored]
    public Matrix4x4 bindPose;

    [Stored]
    public float length;
}
