using Engine.Graphics;

namespace Engine.Rendering;

public enum TextureSizeMode
{
    Explicit,
}

/// <summary>What a texture of a render graph is made of.</summary>
public record struct GraphTextureDescription(RenderTextureDescriptor Texture)
{
    /// <summary>No effect: the size is always the descriptor's.</summary>
    public TextureSizeMode SizeMode { get; set; }

    public FilterMode FilterMode { get; set; }

    public WrapMode WrapMode { get; set; } = WrapMode.Clamp;

    /// <summary>No effect: there is no anisotropic filtering.</summary>
    public int AnisoLevel { get; set; } = 1;

    /// <summary>No effect: there is no mip chain.</summary>
    public float MipMapBias { get; set; }

    public string Name { get; set; } = "";
}
