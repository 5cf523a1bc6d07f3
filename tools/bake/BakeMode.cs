namespace Baker;

internal enum BakeMode
{
    /// <summary>Every vertex in every frame: takes any skeleton, and is the least work for the shader.</summary>
    Vertex,

    /// <summary>Every bone in every frame: smaller, but a vertex follows at most four.</summary>
    Bone,
}
