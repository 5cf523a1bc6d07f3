/*
 * Destroys sprites, textures, shaders, materials and fonts while controls still use them, and
 * checks what is painted afterwards. Most tests put one control over the whole area, take the
 * colour of its middle pixel through Shown, destroy the asset and look again; white means that
 * nothing was drawn there. The two font tests also check memory: one follows a typeface by a weak
 * reference, the other measures the process while a window draws one large font after another.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.Desktop;
using Engine.Graphics;
using Engine.Tests.Graphics;
using Engine.Ui;
using SkiaSharp;

namespace Engine.Tests.Ui;

public sealed class DestroyedAssetTests : IDisposable
{
    private const string White = "#ffffff";
    private static readonly Rect s_Area = new(0, 0, 100, 100);

    private readonly UiStage m_Stage = new();

    public void Dispose() => m_Stage.Dispose();

    [Theory]
    [InlineData(ImageType.Simple, false, false)]
    [InlineData(ImageType.Simple, true, true)]
    [InlineData(ImageType.Sliced, true, false)]
    [InlineData(ImageType.Sliced, false, true)]
    public void AnImageWhoseSpriteOrTextureGoesShowsNothing(ImageType type, bool isGrey, bool onlySprite)
    {
        Image image = m_Stage.Add<Image>("image", s_Area);
        var sprite = new Sprite(Red()) { Border = new Vector4(1), TexelsPerUnit = 50 };
        (image.Sprite, image.Type, image.Material, image.Color) = (sprite, type, isGrey ? Grey() : null, new Color(1, 0, 0));
        Assert.NotEqual(White, Shown());

        (onlySprite ? sprite : (EngineObject)sprite.Texture).Destroy();
        // Destroying alone must ask for a new painting, since nobody has told the image of it.
        Assert.True(m_Stage.Loop.Ui.NeedsPaint);
        Assert.Equal(White, Shown());

        // Handing over a dead asset again, or a new sprite around a dead texture, must not bring
        // the picture back, even when the vertices are built anew.
        image.Sprite = onlySprite ? sprite : new Sprite(sprite.Texture);
        image.SetVerticesDirty();
        Assert.Equal(White, Shown());

        // A sprite doesn't own its texture: after only the sprite has gone, the same texture works
        // in a new one.
        image.Sprite = new Sprite(onlySprite ? sprite.Texture : Red());
        Assert.NotEqual(White, Shown());
    }

    [Fact]
    public void ADestroyedTextureKeepsItsSizeAndRefusesItsTexels()
    {
        Texture2D texture = m_Stage.Add<RawImage>("image", s_Area).Texture = Red();
        Assert.Equal("#ff0000", Shown());
        texture.Destroy();

        // Shown paints first, so the width is read after the image has met the dead texture.
        Assert.Equal((White, 4), (Shown(), texture.Width));
        Assert.Throws<ObjectDisposedException>(texture.CopyTexels);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AFilterGoesWithItsShaderOrMaterial(bool shader)
    {
        Image image = m_Stage.Add<Image>("image", s_Area);
        (image.Sprite, image.Material) = (new Sprite(Red()), Grey());
        // The filter takes a fifth of red for each channel: 0.2 * 255 = 51, which is 33 in
        // hexadecimal. Without it the plain red comes back.
        Assert.Equal("#333333", Shown());

        (shader ? image.Material.Shader : (EngineObject)image.Material).Destroy();

        Assert.Equal("#ff0000", Shown());
    }

    [Fact]
    public void TextsOutliveTheirFontAndKeepNothingOfIt()
    {
        Text shown = m_Stage.Add<Text>("shown", s_Area), hidden = m_Stage.Add<Text>("hidden", s_Area);
        // The typeface is made in a method of its own, so that no local variable here keeps it
        // alive during the collection below.
        WeakReference shaped = ShowAndDestroyAFont(shown, hidden);

        Shown();
        Assert.Same(Font.Default, shown.Font);
        Assert.True(m_Stage.Covered(s_Area, White) > 0.01f);
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        Assert.False(shaped.IsAlive);

        // The hidden text was measured with the old font and is changed only now. It has three
        // lines against one, so a size kept from before would not be taller.
        hidden.Text += "\n\n再见";
        hidden.Owner.SetActive(true);
        Shown();
        Assert.True(hidden.PreferredSize(Axis.Vertical) > shown.PreferredSize(Axis.Vertical));
    }

    [Fact]
    public void FontsThatAWindowHasDrawnGiveTheirMemoryBack()
    {
        // Padded, so that a leak stands far above the noise and can't hide in memory that earlier tests have freed.
        const int FontSize = 40 << 20, Visits = 10;
        byte[] file = File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "resources/fonts/default.ttf"));
        Array.Resize(ref file, FontSize);
        using DesktopWindow window = VirtualScreen.OpenWindow(200, 200);
        var driver = new WindowDriver(m_Stage.Loop, window);
        Text text = m_Stage.Add<Text>("text", s_Area);
        (text.Text, text.FontSize) = ("你好", 40);
        driver.RunFrame(0);
        // Taken with the font that the text falls back to after each visit, so the pictures can be
        // compared at the end.
        byte[] picture = Picture();

        // Two visits first, so that memory which is taken once and then kept counts as part of the
        // starting point.
        long before = ResidentAfter(2);
        // There is no lower limit, because the process may also shrink.
        Assert.InRange(ResidentAfter(Visits) - before, long.MinValue, 3 * FontSize);
        Assert.Equal(picture, Picture());

        long ResidentAfter(int visits)
        {
            for (int i = 0; i < visits; i++)
            {
                using var data = SKData.CreateCopy(file);
                text.Font = new Font(SKTypeface.FromData(data));
                driver.RunFrame(0);
                text.Font.Destroy();
                // The text is drawn again without the font, so that the window's drawing can let
                // go of it.
                driver.RunFrame(0);

                // The shaped text holds the typeface until it is finalised.
                GC.Collect();
                GC.WaitForPendingFinalizers();
            }

            return Environment.WorkingSet;
        }

        byte[] Picture()
        {
            // Forces the text to be built again, instead of showing what was built before the
            // visits.
            text.SetVerticesDirty();
            window.Paint(m_Stage.Loop.Ui.Paint);
            return window.Graphics.ReadPixels();
        }
    }

    private static Texture2D Red() =>
        new(4, 4, TextureFormat.Rgba32, [.. Enumerable.Repeat<byte[]>([255, 0, 0, 255], 16).SelectMany(texel => texel)]);

    private static Material Grey() => new(Shader.FromUiFilter("grey", "half4 main(half4 c) { return half4(c.rrr * 0.2, c.a); }"));

    /// <summary>
    /// Kept from being inlined, since the caller would then hold the typeface in its own frame and
    /// the collection could not free it.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private WeakReference ShowAndDestroyAFont(Text shown, Text hidden)
    {
        var typeface = SKTypeface.FromFile(Path.Combine(AppContext.BaseDirectory, "resources/fonts/default.ttf"));
        var font = new Font(typeface);
        foreach (Text text in new[] { shown, hidden })
        {
            (text.Font, text.Text, text.FontSize, text.Color) = (font, "你好", 40, Color.Black);
            // Measuring makes the text lay itself out with this font, so that there is something
            // to let go of later, also in the one that is hidden next.
            text.PreferredSize(Axis.Horizontal);
        }

        Shown();
        hidden.Owner.SetActive(false);
        font.Destroy();
        // The native typeface must be gone at once; the weak reference then tells whether the
        // managed object is still held.
        Assert.Equal(0, typeface.Handle);
        return new WeakReference(typeface);
    }

    private string Shown()
    {
        m_Stage.Paint();
        return m_Stage.Pixel(50, 50);
    }
}
