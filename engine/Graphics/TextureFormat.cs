namespace Engine.Graphics;

public enum TextureFormat
{
    /// <summary>A picture: four bytes a texel, colours premultiplied by alpha. The only format that gets a mip chain.</summary>
    Rgba32,

    /// <summary>Data: four 16-bit floats a texel, taken as they are.</summary>
    RgbaHalf,

    /// <summary>Data: four bytes a texel, taken as they are.</summary>
    RgbaByte,

    /// <summary>Data: ASTC blocks of 16 bytes for 4 x 4 texels, which the processor decodes to <see cref="RgbaByte"/>.</summary>
    Astc4x4,
}
