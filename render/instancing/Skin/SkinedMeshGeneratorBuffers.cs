using System.Numerics;
using Engine.Graphics;

namespace Skeleton.Gpu;

/// <summary>A generator's vertex arrays, for callers to hand round together.</summary>
public struct SkinedMeshGeneratorBuffers
{
    public int vertexCount;
    public Vector3[] vertexBuffer;
    public Vector2[] uvBuffer;
    public Color32[] colorBuffer;
    public BoneWeight[] boundWeights;
    public SkinedMeshGenerator meshGenerator;
}
