namespace Engine.Graphics;

internal enum UniformKind
{
    Float,
    Vector2,
    Vector3,
    Vector4,
    Matrix,
    Texture,
}

/// <summary>A compiled pass with its inputs: per vertex, per instance, and uniform.</summary>
internal sealed class GpuProgram(GpuResource resource)
{
    public GpuResource Resource { get; } = resource;

    public required Uniform[] Uniforms { get; init; }

    public required MeshInput[] MeshInputs { get; init; }

    public required InstanceInput[] InstanceInputs { get; init; }

    /// <summary>How many numbers the inputs of one instance take.</summary>
    public required int InstanceSize { get; init; }

    /// <param name="Id">The property.</param>
    /// <param name="Location">Where the program has it.</param>
    /// <param name="Kind">How it is set.</param>
    /// <param name="Count">More than 1 in an array.</param>
    /// <param name="Unit">The texture unit that it reads.</param>
    /// <param name="Last">The values last uploaded.</param>
    public sealed record Uniform(int Id, int Location, UniformKind Kind, int Count, int Unit, float[] Last)
    {
        /// <summary>The initial value in the shader's source, used when nothing sets the property.</summary>
        public float[] Initial { get; } = [.. Last];

        /// <summary>How many numbers make one value.</summary>
        public int Width => Last.Length / Count;

        /// <summary>Whether it was reported that it got more values than it holds.</summary>
        public bool HasOverflowed { get; set; }
    }

    /// <param name="Stream">What it reads of the mesh.</param>
    /// <param name="Location">Where the program has it.</param>
    /// <param name="IsBoneIndex">The second half of the bone weights.</param>
    /// <param name="IsInteger">The shader takes it as whole numbers.</param>
    public readonly record struct MeshInput(MeshStream Stream, uint Location, bool IsBoneIndex, bool IsInteger = false);

    /// <param name="Id">The property.</param>
    /// <param name="Location">Where the program has it; a matrix takes four places.</param>
    /// <param name="Width">How many numbers it has.</param>
    /// <param name="Offset">Its place among the instance's numbers.</param>
    public readonly record struct InstanceInput(int Id, uint Location, int Width, int Offset);
}
