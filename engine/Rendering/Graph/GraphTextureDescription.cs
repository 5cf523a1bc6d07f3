using Engine.Graphics;

namespace Engine.Rendering;

public enum TextureSizeMode
{
    Explicit,
}

/// <summary>What a texture of a render graph is made of.</summary>
public record struct GraphTextureDescription(RenderTextureDescriptor Texture)
{
    public TextureSizeMode SizeMode { get; set; }

    public FilterMode FilterMode { get; set; }

    public WrapMode WrapMode { get; set; } = WrapMode.Clamp;

    public int AnisoLevel { get; set; } = 1;

    public float MipMapBias { get; set; }

    public string Name { get; set; } = "";
}
