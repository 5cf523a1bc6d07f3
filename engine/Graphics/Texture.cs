using Engine.Assets;

namespace Engine.Graphics;

public enum FilterMode
{
    Point,
    Bilinear,
}

public enum WrapMode
{
    Repeat,
    Clamp,
}

/// <summary>A picture that shaders read. Row 0 is the bottom row, as everywhere.</summary>
public abstract class Texture : EngineObject
{
    public abstract int Width { get; }

    public abstract int Height { get; }

    public FilterMode FilterMode { get; set; } = FilterMode.Bilinear;

    public WrapMode WrapMode { get; set; } = WrapMode.Clamp;

    /// <summary>Its copy on the graphics device, made when it is first drawn.</summary>
    internal GpuResource? Gpu { get; set; }

    /// <summary>The filter and wrap mode last applied to that copy.</summary>
    internal (FilterMode Filter, WrapMode Wrap) AppliedSampling { get; set; }

    /// <summary>The device that has already logged this texture as too large.</summary>
    internal GraphicsDevice? RefusedBy { get; set; }

    protected override void OnDestroy()
    {
        Gpu?.Release();
        Gpu = null;
    }

    [AssetReader(".png", ".jpg", ".webp")]
    private static Texture2D Read(AssetFile file) => Texture2D.FromPicture(file.Bytes, file.Key);
}
