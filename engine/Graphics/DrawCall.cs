using System.Numerics;

namespace Engine.Graphics;

/// <summary>One part of a mesh to be drawn with one pass of a material, at one place or at many.</summary>
internal readonly record struct DrawCall(Mesh Mesh, int SubMesh, Material Material, ShaderPass Pass, PropertyBlock? Properties)
{
    /// <summary>Whether it may be merged with neighbouring calls into one instanced draw.</summary>
    public bool MayJoin { get; init; }

    public Matrix4x4 ObjectToWorld { get; init; }

    /// <summary>If not empty, replaces <see cref="ObjectToWorld"/>; the properties then hold a value for each instance.</summary>
    public ReadOnlyMemory<Matrix4x4> Instances { get; init; }
}
