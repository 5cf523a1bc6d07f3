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

/// <summary>What a render texture is made of. Only a plane with one sample a texel and no mip chain can be made.</summary>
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

    /// <summary>No effect: a plane has one.</summary>
    public int Slices { get; set; } = 1;

    public int Samples { get; set; } = 1;

    public bool HasMipMaps { get; set; }

    /// <summary>No effect: there is no mip chain.</summary>
    public bool GeneratesMipMaps { get; set; }

    /// <summary>No effect: there are no compute shaders.</summary>
    public bool AllowsRandomWrite { get; set; }

    /// <summary>No effect: a texel has one sample.</summary>
    public bool BindsMultisampled { get; set; }

    /// <summary>No effect: a texture keeps its size.</summary>
    public bool ScalesDynamically { get; set; }

    /// <summary>No effect: depth is read as it is, never compared.</summary>
    public bool IsShadowMap { get; set; }

    /// <summary>No effect: in the gamma colour space nothing is converted.</summary>
    public bool IsSrgb { get; set; }
}
