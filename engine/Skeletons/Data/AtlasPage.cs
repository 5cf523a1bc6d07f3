using Engine.Graphics;

namespace Engine.Skeletons;

/// <summary>One texture full of a skeleton's pictures.</summary>
/// <param name="materialName">The asset, as the skeleton's file names it.</param>
public sealed class AtlasPage(string materialName)
{
    public string MaterialName { get; } = materialName;

    /// <summary>None in a skeleton that was only parsed.</summary>
    public Material? Material { get; set; }
}
