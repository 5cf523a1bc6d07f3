/*
 * Checks incremental repainting by a random trial: sixteen images and texts are changed a few at a
 * time, and after each round the stage's picture must look like one painted from nothing. The
 * stage keeps its picture from step to step, so an area missed in one step can still show in a
 * later one. IsPaintedAsWhole makes the reference from the same canvases with a painter of its
 * own. A failure names the step and its changes.
 */
using System.Numerics;
using Engine.Ui;
using SkiaSharp;

namespace Engine.Tests.Ui;

public sealed class RepaintTests
{
    [Fact]
    public void APicturePaintedPieceByPieceIsTheSameAsOnePaintedWhole()
    {
        // 300 pixels stand for 200 units, so whole units often land between pixels: an x of 5 is
        // at pixel 7.5.
        using var stage = new UiStage(1.5f);
        // Each choice draws from this one seeded generator, so runs repeat exactly, and an added
        // or removed draw alters what follows it.
        var random = new Random(1);
        List<Graphic> graphics = [];
        for (int i = 0; i < 16; i++)
        {
            // The index drawn is below i, so the parent is in the list already. Graphics 2, 5, 8,
            // 11 and 14 are nested this way.
            Component? parent = i % 3 == 2 ? graphics[random.Next(i)] : null;
            var area = new Rect(random.Next(100), random.Next(100), random.Next(10, 90), random.Next(10, 60));
            Graphic graphic = i % 4 == 3 ? stage.Add<Text>($"{i}", area, parent) : stage.Add<Image>($"{i}", area, parent);
            (graphic as Text)?.Text = "文字";
            graphic.Color = RandomColor();
            graphics.Add(graphic);
        }

        for (int step = 0; step < 300; step++)
        {
            string change = "";
            for (int changes = random.Next(1, 4); changes > 0; changes--)
            {
                change += Change(graphics[random.Next(graphics.Count)]) + "; ";
            }

            stage.Frame();
            stage.Paint();
            Assert.True(IsPaintedAsWhole(stage), $"Step {step}: {change}");
        }

        string Change(Graphic graphic)
        {
            UiTransform place = graphic.UiTransform;
            int kind = random.Next(9);
            switch (kind)
            {
                case 0:
                    place.AnchoredPosition = new Vector2(random.Next(150), random.Next(150) + 0.3f);
                    break;
                case 1:
                    place.Size = new Vector2(random.Next(80), random.Next(80));
                    break;
                case 2:
                    place.LocalScale = new Vector3(random.NextSingle() + 0.5f);
                    break;
                case 3:
                    // The parent's children include this graphic, so the range holds at least
                    // index 0.
                    place.SiblingIndex = random.Next(place.Parent!.Children.Count);
                    break;
                case 4:
                    graphic.Owner.SetActive(random.Next(4) > 0);
                    break;
                case 5:
                    graphic.Color = RandomColor();
                    break;
                case 6:
                    RectMask mask = graphic.GetComponent<RectMask>() ?? graphic.Owner.AddComponent<RectMask>();
                    mask.Enabled = random.Next(4) == 0;
                    break;
                case 7:
                    graphic.Enabled = random.Next(4) > 0;
                    break;
                default:
                    graphic.FadeAlpha(random.NextSingle(), 0, ignoreTimeScale: true);
                    break;
            }

            return $"{graphic.Name} {kind}";
        }

        Color RandomColor() => new(random.NextSingle(), random.NextSingle(), random.NextSingle(), random.Next(2) == 0 ? 1 : 0.5f);
    }

    private static bool IsPaintedAsWhole(UiStage stage)
    {
        using var whole = SKSurface.Create(new SKImageInfo((int)AppFacts.ScreenSize.X, (int)AppFacts.ScreenSize.Y));
        // This painter has no earlier frame to build on, so the changes of this step can't limit
        // what it paints.
        using var painter = new UiPainter();
        whole.Canvas.Clear(SKColors.White);
        painter.Compare(stage.Loop.Ui.Canvases, UiSystem.Screen);
        painter.Paint(whole.Canvas);
        using SKPixmap expected = whole.PeekPixels(), actual = stage.Picture.PeekPixels();
        return UiStage.LookAlike(expected.GetPixelSpan<byte>(), actual.GetPixelSpan<byte>());
    }
}
