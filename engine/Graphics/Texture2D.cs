using Engine.Graphics.Astc;
using SkiaSharp;

namespace Engine.Graphics;

/// <summary>A picture in memory, for the UI's painter and the graphics device alike.</summary>
public sealed class Texture2D : Texture
{
    private readonly SKImage m_Image;

    /// <param name="width">In texels.</param>
    /// <param name="height">In texels.</param>
    /// <param name="format">What a texel is made of.</param>
    /// <param name="texels">Row by row from the bottom, without gaps; or rows of blocks, likewise.</param>
    public Texture2D(int width, int height, TextureFormat format, ReadOnlySpan<byte> texels)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(width);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(height);
        long needed = ByteCountOf(width, height, format);
        if (texels.Length != needed)
        {
            throw new ArgumentException(
                $"A {width} x {height} texture of format {format} needs {needed} bytes, not {texels.Length}.", nameof(texels));
        }

        if (format == TextureFormat.Astc4x4)
        {
            texels = AstcDecoder.Decode(texels, width, height);
        }

        var info = new SKImageInfo(
            width,
            height,
            format == TextureFormat.RgbaHalf ? SKColorType.RgbaF16 : SKColorType.Rgba8888,
            format == TextureFormat.Rgba32 ? SKAlphaType.Premul : SKAlphaType.Unpremul);
        byte[] topDown = new byte[texels.Length];
        CopyFlipped(texels, topDown, info.RowBytes);
        (Width, Height, Format) = (width, height, format);
        m_Image = SKImage.FromPixelCopy(info, topDown);
    }

    private Texture2D(SKImage image) => (m_Image, Width, Height) = (image, image.Width, image.Height);

    public override int Width { get; }

    public override int Height { get; }

    public TextureFormat Format { get; }

    /// <summary>What the UI's painter draws.</summary>
    /// <exception cref="ObjectDisposedException">The texture was destroyed.</exception>
    public SKImage Image => IsDestroyed ? throw new ObjectDisposedException(ToString()) : m_Image;

    /// <summary>How many bytes the constructor takes for such a texture.</summary>
    public static long ByteCountOf(int width, int height, TextureFormat format) => long.CreateSaturating(format switch
    {
        TextureFormat.Rgba32 or TextureFormat.RgbaByte => (Int128)width * height * 4,
        TextureFormat.RgbaHalf => (Int128)width * height * 8,
        TextureFormat.Astc4x4 => (Int128)AstcDecoder.BlocksAlong(width) * AstcDecoder.BlocksAlong(height) * AstcDecoder.BlockBytes,
        _ => throw new ArgumentOutOfRangeException(nameof(format)),
    });

    /// <param name="picture">PNG, JPEG, WebP or GIF data.</param>
    /// <param name="name">For messages.</param>
    /// <param name="maxTexels">A few bytes can stand for a picture that fills the memory: what is larger is refused.</param>
    /// <exception cref="InvalidDataException">The data is no picture, a broken one, or too large.</exception>
    public static Texture2D FromPicture(ReadOnlySpan<byte> picture, string name = "", long maxTexels = 1 << 28)
    {
        using var data = SKData.CreateCopy(picture);
        using SKCodec codec = SKCodec.Create(data) ?? throw new InvalidDataException($"The data of texture '{name}' is not a picture.");
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        if ((long)info.Width * info.Height > maxTexels)
        {
            throw new InvalidDataException($"The picture of texture '{name}' is too large: {info.Width} x {info.Height} texels.");
        }

        using var pixels = new SKBitmap(info);
        SKCodecResult result = codec.GetPixels(info, pixels.GetPixels());
        if (result != SKCodecResult.Success)
        {
            throw new InvalidDataException($"The picture of texture '{name}' is damaged: {result}.");
        }

        pixels.SetImmutable();
        return new Texture2D(SKImage.FromBitmap(pixels)) { Name = name };
    }

    /// <summary>Its texels from the bottom row up, as the graphics device takes them: blocks come decoded.</summary>
    public byte[] CopyTexels()
    {
        using SKPixmap pixels = Image.PeekPixels();
        byte[] texels = new byte[pixels.BytesSize];
        CopyFlipped(pixels.GetPixelSpan<byte>(), texels, pixels.RowBytes);
        return texels;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        m_Image.Dispose();
    }

    private static void CopyFlipped(ReadOnlySpan<byte> source, Span<byte> target, int rowBytes)
    {
        for (int offset = 0; offset < source.Length; offset += rowBytes)
        {
            source.Slice(offset, rowBytes).CopyTo(target[(source.Length - offset - rowBytes)..]);
        }
    }
}
