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

    /// <summary>What that copy was last told of filter and wrapping.</summary>
    internal (FilterMode Filter, WrapMode Wrap) AppliedSampling { get; set; }

    /// <summary>The device that has said that it is too large, which it says once.</summary>
    internal GraphicsDevice? RefusedBy { get; set; }

    protected override void OnDestroy()
    {
        Gpu?.Release();
        Gpu = null;
    }

    [AssetReader(".png", ".jpg", ".webp")]
    private static Texture2D Read(AssetFile file) => Texture2D.FromPicture(file.Bytes, file.Key);
}
