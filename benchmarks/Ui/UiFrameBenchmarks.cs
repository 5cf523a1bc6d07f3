using System.Numerics;
using BenchmarkDotNet.Attributes;
using CustomUi;
using Engine;
using Engine.Graphics;
using Engine.Ui;
using SkiaSharp;

namespace Benchmarks.Ui;

/// <summary>What the UI adds to the plain drawing of the same pictures, and what a frame costs in which nothing happens.</summary>
[MemoryDiagnoser]
public class UiFrameBenchmarks
{
    private const int Widgets = 300;

    private readonly SKSurface m_Target = SKSurface.Create(new SKImageInfo(540, 960, SKColorType.Bgra8888, SKAlphaType.Premul));
    private readonly List<UiTransform> m_Buttons = [];
    private GameLoop m_Loop = null!;
    private Sprite m_Sprite = null!;
    private SKFont m_Font = null!;
    private int m_Frame;

    [GlobalSetup]
    public void Build()
    {
        m_Loop = new GameLoop();
        AppFacts.ScreenSize = new Vector2(540, 960);
        var canvas = new SceneObject("Canvas", typeof(Canvas));
        byte[] pixels = new byte[32 * 32 * 4];
        Random.Shared.NextBytes(pixels);
        for (int i = 3; i < pixels.Length; i += 4)
        {
            pixels[i] = 255;
        }

        m_Sprite = new Sprite(new Texture2D(32, 32, TextureFormat.Rgba32, pixels));
        for (int i = 0; i < Widgets; i++)
        {
            var button = new SceneObject("button", typeof(CustomImage), typeof(CustomButton));
            button.GetComponent<CustomImage>()!.Sprite = m_Sprite;
            var label = new SceneObject("label", typeof(CustomText));
            label.GetComponent<CustomText>()!.Text = "按钮";
            label.Transform.SetParent(button.Transform, keepWorldPlacement: false);
            button.Transform.SetParent(canvas.Transform, keepWorldPlacement: false);
            var transform = (UiTransform)button.Transform;
            transform.Size = new Vector2(48, 32);
            m_Buttons.Add(transform);
        }

        m_Font = new SKFont(SKTypeface.Default, 14);
        Move();
    }

    [GlobalCleanup]
    public void End() => m_Loop.Dispose();

    [Benchmark(Baseline = true)]
    public void PlainDrawing()
    {
        m_Frame++;
        SKCanvas canvas = m_Target.Canvas;
        canvas.Clear();
        using var paint = new SKPaint { IsAntialias = true };
        for (int i = 0; i < Widgets; i++)
        {
            Vector2 place = PlaceOf(i) + new Vector2(270, 480);
            canvas.DrawImage(
                m_Sprite.Texture.Image, SKRect.Create(place.X - 24, place.Y - 16, 48, 32),
                new SKSamplingOptions(SKFilterMode.Linear), paint);
            canvas.DrawText("按钮", place.X - 24, place.Y, SKTextAlign.Left, m_Font, paint);
        }
    }

    [Benchmark]
    public void MovingWidgets()
    {
        Move();
        RunFrame();
    }

    [Benchmark]
    public void NothingChanged() => RunFrame();

    private void Move()
    {
        m_Frame++;
        for (int i = 0; i < m_Buttons.Count; i++)
        {
            m_Buttons[i].AnchoredPosition = PlaceOf(i);
        }
    }

    private Vector2 PlaceOf(int i)
    {
        (float sin, float cos) = MathF.SinCos((m_Frame * 0.02f) + i);
        return new Vector2(cos * 240, sin * (i + 150));
    }

    private void RunFrame()
    {
        m_Loop.RunFrame(1 / 60f);
        if (m_Loop.Ui.NeedsPaint)
        {
            m_Loop.Ui.Paint(m_Target.Canvas);
        }
    }
}
