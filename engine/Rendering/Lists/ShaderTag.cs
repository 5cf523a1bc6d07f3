using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The mark by which a pipeline chooses the passes of a shader.</summary>
public readonly record struct ShaderTag
{
    public ShaderTag(string name) => Id = ShaderProperty.ToId(name);

    public string Name => ShaderProperty.NameOf(Id);

    internal int Id { get; }
}
