namespace Engine.Graphics;

public enum TextureDimension
{
    Plane,
    Array,
    Cube,
}

public enum DepthFormat
{
    None,

    /// <summary>24 bits of depth and 8 of stencil.</summary>
    Depth24Stencil8,
}

/// <summary>What a render texture is made of.</summary>
public record struct RenderTextureDescriptor
{
    public RenderTextureDescriptor(int width, int height)
    {
        Width = width;
        Height = height;
    }

    public int Width { get; set; }

    public int Height { get; set; }

    /// <summary>None for a texture that only holds depth.</summary>
    public TextureFormat? ColorFormat { get; set; } = TextureFormat.Rgba32;

    public DepthFormat DepthFormat { get; set; }

    public TextureDimension Dimension { get; set; }

    public int Slices { get; set; } = 1;

    public int Samples { get; set; } = 1;

    public bool HasMipMaps { get; set; }

    public bool GeneratesMipMaps { get; set; }

    public bool AllowsRandomWrite { get; set; }

    public bool BindsMultisampled { get; set; }

    public bool ScalesDynamically { get; set; }

    public bool IsShadowMap { get; set; }

    public bool IsSrgb { get; set; }
}
