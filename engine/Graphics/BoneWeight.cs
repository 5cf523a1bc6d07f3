using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine.Graphics;

/// <summary>The up to four bones that move a vertex, and how much each does. Unused places have weight 0.</summary>
[StructLayout(LayoutKind.Sequential)]
public record struct BoneWeight
{
    public Vector4 Weights;
    public int Bone0;
    public int Bone1;
    public int Bone2;
    public int Bone3;
}
