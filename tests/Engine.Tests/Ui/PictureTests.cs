/*
 * Checks what the UI paints, by reading pixels back, and how little it paints, by PaintedGraphics
 * and NeedsPaint. The tests change graphics on a UiStage, then call Frame, which updates the UI,
 * and Paint, which draws what is due; pixels are read only after Paint. The background is white,
 * so a colour shows that a graphic is there, and half transparent black shows how often it was
 * drawn.
 */
using System.Numerics;
using Engine.Graphics;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class PictureTests
{
    private const string White = "#ffffff";

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(1.5f)]
    public void AnchorsSlicesMasksAndGlyphsLandOnTheirPixels(float scale)
    {
        using var stage = new UiStage(scale);

        // Fills the canvas but for a margin, and follows when its parent shrinks.
        Image frame = stage.Add<Image>("frame", default);
        // On the canvas of 200 by 200 the margins leave x 10 to 170 and y 20 to 160; the pixels
        // checked lie just inside and just outside two of the corners.
        frame.UiTransform.Fill(10, 20, 30, 40);
        frame.Color = Color.Parse("#0000ff");

        // A red border of two texels around green: sliced, the border keeps its width.
        Image sliced = stage.Add<Image>("sliced", new Rect(20, 30, 60, 40));
        sliced.Sprite = new Sprite(Framed()) { Border = new Vector4(2) };
        sliced.Type = ImageType.Sliced;

        Image mask = stage.Add<Image>("mask", new Rect(100, 30, 20, 20));
        mask.Owner.AddComponent<RectMask>();
        // Placed relative to the mask, this covers x 110 to 160 and y 40 to 90, of which only the
        // part up to 120 and 50 may show.
        stage.Add<Image>("cut off", new Rect(10, 10, 50, 50), mask).Color = Color.Parse("#ff0000");

        Text text = stage.Add<Text>("text", new Rect(20, 90, 40, 40));
        (text.Text, text.FontSize, text.Alignment, text.Color) = ("国", 36, TextAlign.MiddleCenter, Color.White);

        // Thinner than a pixel, and between two.
        Image line = stage.Add<Image>("line", new Rect(150.3f, 50, 0.2f, 20));
        line.Color = Color.Black;

        stage.Frame();
        stage.Paint();

        // However thin, the line must fill one whole pixel column, the one nearest to its left
        // edge: 150 at scale 1, 301 at scale 2, 225 at scale 1.5.
        Assert.Equal("#000000", stage.Pixel((int)MathF.Round(150.3f * scale), (int)(60 * scale)));
        Assert.Equal((White, "#0000ff", "#0000ff", White), (At(5, 100), At(12, 100), At(168, 158), At(172, 162)));
        // The red edge is 2 units wide, so 21 is red and 23 green. Plain stretching would make it
        // two fifths of 60, which is 24 units.
        Assert.Equal(("#ff0000", "#00ff00", "#00ff00", "#ff0000"), (At(21, 50), At(23, 50), At(76, 66), At(79, 69)));
        Assert.Equal(("#ffffff", "#ff0000", "#0000ff"), (At(105, 35), At(115, 45), At(125, 55)));

        // A framed glyph covers a good part of its square, and none of what lies beside it.
        Rect glyph = new(20 * scale, 90 * scale, 40 * scale, 40 * scale);
        Assert.InRange(stage.Covered(glyph, "#0000ff"), 0.25f, 0.75f);
        Assert.Equal(0, stage.Covered(glyph with { X = glyph.XMax + 2 }, "#0000ff"));

        string At(int x, int y) => stage.Pixel((int)(x * scale), (int)(y * scale));
    }

    [Fact]
    public void OnlyWhatHasChangedIsPaintedAgain()
    {
        using var stage = new UiStage();
        Image[] images = [.. Enumerable.Range(0, 10).Select(i => stage.Add<Image>($"image {i}", new Rect(i * 20, 0, 15, 15)))];
        stage.Frame();
        stage.Paint();
        long painted = stage.Loop.Ui.PaintedGraphics;

        images[3].Color = Color.Parse("#ff0000");
        stage.Frame();
        stage.Paint();
        Assert.Equal((1, "#ff0000"), (stage.Loop.Ui.PaintedGraphics - painted, stage.Pixel(65, 5)));

        // What leaves a place, or is hidden there, uncovers what lay below.
        images[4].UiTransform.AnchoredPosition = new Vector2(60, 0);
        images[5].Owner.SetActive(false);
        stage.Frame();
        stage.Paint();
        // Image 4 moves from x 80 to 60. As the later sibling it lies over the red image 3, so 65
        // turns white.
        Assert.Equal((White, White, White), (stage.Pixel(65, 5), stage.Pixel(85, 5), stage.Pixel(105, 5)));

        // The first sibling is drawn first, so image 4 now lies beneath image 3 and the red shows
        // again.
        images[4].Transform.SiblingIndex = 0;
        stage.Frame();
        stage.Paint();
        Assert.Equal("#ff0000", stage.Pixel(65, 5));

        painted = stage.Loop.Ui.PaintedGraphics;
        stage.Frame();
        Assert.False(stage.Loop.Ui.NeedsPaint);
        Assert.Equal(painted, stage.Loop.Ui.PaintedGraphics);
    }

    [Fact]
    public void FramesWithoutChangeAllocateNothing()
    {
        using var stage = new UiStage();
        for (int i = 0; i < 20; i++)
        {
            stage.Add<Button>($"button {i}", new Rect(i * 5, 0, 10, 10)).Owner.AddComponent<Text>().Text = "按钮";
        }

        // Warms up: first-time allocations happen here, and the Paint at the end of Run clears
        // what is due, so that the measured frames start with nothing to do.
        Run(10);
        long before = GC.GetAllocatedBytesForCurrentThread();
        bool needsPaint = Run(100);
        Assert.Equal((false, 0), (needsPaint, GC.GetAllocatedBytesForCurrentThread() - before));

        bool Run(int frames)
        {
            bool any = false;
            for (int i = 0; i < frames; i++)
            {
                stage.Frame();
                any |= stage.Loop.Ui.NeedsPaint;
            }

            stage.Paint();
            return any;
        }
    }

    [Fact]
    public void FadesGoOnWhileTheGameStandsStill()
    {
        using var stage = new UiStage();
        Image image = stage.Add<Image>("image", new Rect(0, 0, 10, 10));
        image.Color = Color.Black;
        stage.Loop.Time.Scale = 0;
        image.FadeAlpha(0, 0.1f, ignoreTimeScale: true);
        // Half of the 0.1 seconds have passed, so black at half alpha over white gives 7f. The
        // next 0.06 go past the end, where nothing of it is left.
        stage.Frame(0.05f);
        stage.Paint();
        Assert.Equal("#7f7f7f", stage.Pixel(5, 5));
        stage.Frame(0.06f);
        stage.Paint();
        Assert.Equal(White, stage.Pixel(5, 5));
    }

    [Fact]
    public void ACanvasIsPaintedOnceWhereverItHangs()
    {
        using var stage = new UiStage();
        Canvas inner = new SceneObject("inner").AddComponent<Canvas>();
        stage.Add<Image>("veil", new Rect(0, 0, 10, 10), inner).Color = Color.Black.WithAlpha(0.5f);
        // Under another canvas, at the root, and under an object without a canvas. Drawn once, the
        // veil gives 7f; drawn twice, it would be about 3f.
        foreach (Transform? parent in new[] { stage.Canvas.Transform, null, new SceneObject("plain").Transform })
        {
            inner.Transform.SetParent(parent);
            stage.Paint();
            Assert.Equal("#7f7f7f", stage.Pixel(5, 5));

            // It starts anew where it hangs now.
            Array.ForEach([false, true], inner.Owner.SetActive);
        }
    }

    [Fact]
    public void AGraphicThatReplacesAnotherOutlivesIt()
    {
        using var stage = new UiStage();
        Image old = stage.Add<Image>("image", new Rect(0, 0, 10, 10));
        old.Destroy();
        // Added before another frame has run, so clearing away the old graphic must not take the
        // new one along.
        old.Owner.AddComponent<RawImage>().Color = Color.Black;
        stage.Frame();
        stage.Paint();
        Assert.Equal("#000000", stage.Pixel(5, 5));
    }

    /// <summary>
    /// Makes a red texture of 5 by 5 with one green texel in the middle, index 12, so that a border
    /// of 2 leaves just that texel to stretch.
    /// </summary>
    private static Texture2D Framed()
    {
        byte[] texels = new byte[5 * 5 * 4];
        for (int i = 0; i < 25; i++)
        {
            bool isInside = i == 12;
            // Four bytes a texel: offset 1 is green, offset 0 is red, and offset 3 is alpha, which
            // is full throughout.
            texels[(i * 4) + (isInside ? 1 : 0)] = 255;
            texels[(i * 4) + 3] = 255;
        }

        return new Texture2D(5, 5, TextureFormat.Rgba32, texels);
    }
}
