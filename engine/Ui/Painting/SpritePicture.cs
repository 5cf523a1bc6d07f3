using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.Graphics;
using SkiaSharp;

namespace Engine.Ui;

/// <summary>A sprite as the painter draws it, with the copies that make drawing it fast and sharp.</summary>
internal sealed class SpritePicture
{
    /// <summary>Texels that a sprite of the usual density shows on one canvas unit.</summary>
    public const float UsualTexelsPerUnit = 100;

    private const int MostCopies = 16;

    private static readonly ConditionalWeakTable<Sprite, SpritePicture> s_Pictures = [];

    private readonly Sprite m_Sprite;
    private readonly SKImage m_Image;
    private readonly bool m_OwnsImage;
    private readonly Vector4 m_Border;
    private readonly float m_UnitsPerTexel;
    private readonly Dictionary<int, SKImage> m_Scaled = [];
    private (SKColorFilter Filter, SpritePicture Picture)? m_Filtered;

    private SpritePicture(Sprite sprite)
    {
        SKImage texture = sprite.Texture.Image;
        var texels = SKRectI.Round(sprite.ImageRect);
        SKImage picture = texels.Width == texture.Width && texels.Height == texture.Height ? texture : texture.Subset(texels);
        m_Sprite = sprite;
        m_Image = AsShape(picture) ?? picture;
        m_OwnsImage = m_Image != texture;
        if (picture != m_Image && picture != texture)
        {
            picture.Dispose();
        }

        m_Border = sprite.Border;
        m_UnitsPerTexel = UsualTexelsPerUnit / sprite.TexelsPerUnit;
    }

    private SpritePicture(SpritePicture original, SKImage image)
    {
        m_Sprite = original.m_Sprite;
        m_Image = image;
        m_OwnsImage = true;
        m_Border = original.m_Border;
        m_UnitsPerTexel = original.m_UnitsPerTexel;
    }

    /// <summary>White all over: only its outline counts, and it is drawn in any colour at no cost.</summary>
    public bool IsShape => m_Image.IsAlphaOnly;

    /// <summary>The sprite or its texture was destroyed while something still shows it.</summary>
    public bool IsGone => m_Sprite.IsGone;

    public static SpritePicture Of(Sprite sprite) => s_Pictures.GetValue(sprite, static s => new SpritePicture(s));

    /// <summary>Frees the copies of destroyed sprites, and those that were made with a destroyed shader's filter.</summary>
    public static void DropDestroyed()
    {
        foreach ((Sprite sprite, SpritePicture picture) in s_Pictures)
        {
            if (picture.IsGone)
            {
                picture.Free();
                s_Pictures.Remove(sprite);
            }
            else if (picture.m_Filtered is { Filter.Handle: 0 })
            {
                picture.FreeFiltered();
            }
        }
    }

    /// <summary>A copy whose colours have gone through a filter.</summary>
    public SpritePicture Through(SKColorFilter filter)
    {
        if (m_Filtered is not { } known || known.Filter != filter)
        {
            FreeFiltered();
            using var surface = SKSurface.Create(new SKImageInfo(m_Image.Width, m_Image.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
            using var paint = new SKPaint { ColorFilter = filter };
            surface.Canvas.Clear(SKColors.Transparent);
            surface.Canvas.DrawImage(m_Image, 0, 0, SKSamplingOptions.Default, paint);
            m_Filtered = known = (filter, new SpritePicture(this, surface.Snapshot()));
        }

        return known.Picture;
    }

    public void DrawStretched(SKCanvas canvas, SKRect area, float scale, SKPaint paint)
    {
        bool shrinks = area.Width * scale < m_Image.Width;
        var sampling = new SKSamplingOptions(SKFilterMode.Linear, shrinks ? SKMipmapMode.Linear : SKMipmapMode.None);
        canvas.DrawImage(m_Image, area, sampling, paint);
    }

    /// <param name="canvas">Where to draw.</param>
    /// <param name="area">In units.</param>
    /// <param name="scale">Pixels of a unit: the borders are drawn texel by pixel from a copy of that scale.</param>
    /// <param name="paint">With the colour.</param>
    public void DrawSliced(SKCanvas canvas, SKRect area, float scale, SKPaint paint)
    {
        // In a rectangle smaller than its borders a sprite shrinks as a whole: round corners stay round.
        float room = Math.Min(area.Width / (m_Border.X + m_Border.Z), area.Height / (m_Border.Y + m_Border.W)) / m_UnitsPerTexel;
        float ratio = scale * m_UnitsPerTexel * Math.Min(1, room);
        SKImage image = ScaledBy(ratio);
        int left = (int)MathF.Round(m_Border.X * ratio), right = (int)MathF.Round(m_Border.Z * ratio);
        int bottom = (int)MathF.Round(m_Border.Y * ratio), top = (int)MathF.Round(m_Border.W * ratio);
        var center = new SKRectI(
            Math.Min(left, image.Width - 1), Math.Min(top, image.Height - 1),
            Math.Max(left + 1, image.Width - right), Math.Max(top + 1, image.Height - bottom));

        canvas.Save();
        canvas.Scale(1 / scale);
        var pixels = new SKRect(area.Left * scale, area.Top * scale, area.Right * scale, area.Bottom * scale);
        canvas.DrawImageNinePatch(image, center, pixels, SKFilterMode.Linear, paint);
        canvas.Restore();
    }

    private void Free()
    {
        FreeScaled();
        FreeFiltered();
        if (m_OwnsImage)
        {
            m_Image.Dispose();
        }
    }

    private void FreeScaled()
    {
        foreach (SKImage image in m_Scaled.Values)
        {
            image.Dispose();
        }

        m_Scaled.Clear();
    }

    private void FreeFiltered()
    {
        m_Filtered?.Picture.Free();
        m_Filtered = null;
    }

    private SKImage ScaledBy(float ratio)
    {
        if (MathF.Abs(ratio - 1) < 0.01f)
        {
            return m_Image;
        }

        // A window being resized asks for many scales, of which only the last counts.
        int key = (int)MathF.Round(ratio * 1000);
        if (!m_Scaled.TryGetValue(key, out SKImage? scaled))
        {
            if (m_Scaled.Count == MostCopies)
            {
                FreeScaled();
            }

            m_Scaled[key] = scaled = Resize(ratio);
        }

        return scaled;
    }

    /// <summary>Scales patch by patch, so that no border runs into what is stretched.</summary>
    private SKImage Resize(float ratio)
    {
        int width = Math.Max(3, (int)MathF.Round(m_Image.Width * ratio)), height = Math.Max(3, (int)MathF.Round(m_Image.Height * ratio));
        ReadOnlySpan<float> fromX = [0, m_Border.X, m_Image.Width - m_Border.Z, m_Image.Width];
        ReadOnlySpan<float> fromY = [0, m_Border.W, m_Image.Height - m_Border.Y, m_Image.Height];
        ReadOnlySpan<float> toX = [0, MathF.Round(m_Border.X * ratio), width - MathF.Round(m_Border.Z * ratio), width];
        ReadOnlySpan<float> toY = [0, MathF.Round(m_Border.W * ratio), height - MathF.Round(m_Border.Y * ratio), height];
        SKSamplingOptions sampling = ratio < 1 ? new(SKFilterMode.Linear, SKMipmapMode.Linear) : new(SKCubicResampler.Mitchell);

        using var surface = SKSurface.Create(new SKImageInfo(width, height, m_Image.ColorType, SKAlphaType.Premul));
        surface.Canvas.Clear(SKColors.Transparent);
        for (int y = 0; y < 3; y++)
        {
            for (int x = 0; x < 3; x++)
            {
                var from = SKRectI.Round(new SKRect(fromX[x], fromY[y], fromX[x + 1], fromY[y + 1]));
                var to = new SKRect(toX[x], toY[y], toX[x + 1], toY[y + 1]);
                if (!from.IsEmpty && !to.IsEmpty)
                {
                    // A subset that is all of an image would be that very image, and disposed here.
                    using SKImage? patch = from.Size == m_Image.Info.Size ? null : m_Image.Subset(from);
                    surface.Canvas.DrawImage(patch ?? m_Image, to, sampling);
                }
            }
        }

        return surface.Snapshot();
    }

    private static SKImage? AsShape(SKImage image)
    {
        using SKPixmap pixels = image.PeekPixels();
        if (pixels is not { ColorType: SKColorType.Rgba8888 or SKColorType.Bgra8888, AlphaType: SKAlphaType.Premul })
        {
            return null;
        }

        byte[] shape = new byte[pixels.Width * pixels.Height];
        for (int y = 0, i = 0; y < pixels.Height; y++)
        {
            ReadOnlySpan<byte> row = pixels.GetPixelSpan<byte>().Slice(y * pixels.RowBytes, pixels.Width * 4);
            for (int x = 0; x < row.Length; x += 4)
            {
                byte alpha = row[x + 3];
                if (row[x] != alpha || row[x + 1] != alpha || row[x + 2] != alpha)
                {
                    return null;
                }

                shape[i++] = alpha;
            }
        }

        return SKImage.FromPixelCopy(new SKImageInfo(pixels.Width, pixels.Height, SKColorType.Alpha8, SKAlphaType.Premul), shape);
    }
}
