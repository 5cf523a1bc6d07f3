using System.Numerics;
using Engine.Input;
using Engine.Ui;
using SkiaSharp;

namespace Engine.Tests.Ui;

/// <summary>A canvas of 200 by 200 units without a window: input goes in by hand, and the picture comes out.</summary>
public sealed class UiStage : IDisposable
{
    private readonly SKSurface m_Picture;

    public UiStage(float scale = 1)
    {
        AppFacts.ScreenSize = new Vector2(200 * scale);
        m_Picture = SKSurface.Create(new SKImageInfo((int)(200 * scale), (int)(200 * scale)));
        Loop = new GameLoop();
        Canvas = new SceneObject("Canvas", typeof(Canvas)).GetComponent<Canvas>()!;
        Canvas.ReferenceSize = new Vector2(200);
    }

    public GameLoop Loop { get; }

    public Canvas Canvas { get; }

    public SKSurface Picture => m_Picture;

    /// <summary>Puts an object on the canvas, or on another one, by its lower left corner there.</summary>
    public T Add<T>(string name, Rect area, Component? parent = null) where T : Component
    {
        T component = new SceneObject(name, typeof(UiTransform)).AddComponent<T>();
        var transform = (UiTransform)component.Transform;
        transform.SetParent((parent ?? Canvas).Transform, keepWorldPlacement: false);
        transform.AnchorMin = transform.AnchorMax = transform.Pivot = Vector2.Zero;
        transform.AnchoredPosition = area.Min;
        transform.SizeDelta = area.Size;
        return component;
    }

    public void Frame(float seconds = 1 / 60f) => Loop.RunFrame(seconds);

    /// <summary>Reports the events and runs the frame that gets them.</summary>
    public void Send(params ReadOnlySpan<InputEvent> events)
    {
        foreach (InputEvent input in events)
        {
            Loop.Input.Report(input);
        }

        Frame();
    }

    public void Press(float x, float y) => Send(InputEvent.PointerDown(new Vector2(x, y)));

    public void Move(float x, float y) => Send(InputEvent.PointerMove(new Vector2(x, y)));

    public void Release(float x, float y) => Send(InputEvent.PointerUp(new Vector2(x, y)));

    public void Click(float x, float y)
    {
        Press(x, y);
        Release(x, y);
    }

    /// <summary>Paints what has changed over the picture so far, as a window does.</summary>
    public void Paint()
    {
        m_Picture.Canvas.Clear(SKColors.White);
        Loop.Ui.Paint(m_Picture.Canvas);
    }

    /// <summary>A pixel counted from the lower left, as #rrggbb.</summary>
    public string Pixel(int x, int y)
    {
        using SKImage image = m_Picture.Snapshot();
        using var pixels = SKBitmap.FromImage(image);
        SKColor color = pixels.GetPixel(x, pixels.Height - 1 - y);
        return $"#{color.Red:x2}{color.Green:x2}{color.Blue:x2}";
    }

    /// <summary>The share of an area that isn't of the given colour.</summary>
    public float Covered(Rect area, string background)
    {
        using SKImage image = m_Picture.Snapshot();
        using var pixels = SKBitmap.FromImage(image);
        var empty = SKColor.Parse(background);
        int covered = 0;
        for (int y = (int)area.Y; y < area.YMax; y++)
        {
            for (int x = (int)area.X; x < area.XMax; x++)
            {
                covered += pixels.GetPixel(x, pixels.Height - 1 - y) == empty ? 0 : 1;
            }
        }

        return covered / (area.Width * area.Height);
    }

    public static bool LookAlike(ReadOnlySpan<byte> wanted, ReadOnlySpan<byte> painted)
    {
        for (int i = 0; i < wanted.Length; i++)
        {
            // Soft edges are rounded in another way where a repainted area ends.
            if (Math.Abs(wanted[i] - painted[i]) > 2)
            {
                return false;
            }
        }

        return true;
    }

    public void Dispose()
    {
        Loop.Dispose();
        m_Picture.Dispose();
    }
}
