using System.Numerics;
using Engine.Desktop;
using Engine.Graphics;
using Engine.Input;
using SkiaSharp;

namespace Engine.Tests.Graphics;

public sealed class DeviceTests
{
    [Fact]
    public void UiIsPaintedOverWhatTheDeviceDrew()
    {
        using DesktopWindow window = VirtualScreen.OpenWindow(64, 32);
        window.Graphics.SetTarget(null);
        window.Graphics.SetViewport(new Rect(0, 0, 32, 32));
        window.Graphics.Clear(ClearFlags.All, new Color(1, 0, 0));
        window.Graphics.SetViewport(new Rect(32, 0, 32, 32));
        window.Graphics.Clear(ClearFlags.All, new Color(0, 0, 1));
        Assert.True(window.NeedsPaint);

        using var green = new SKPaint { Color = SKColors.Lime };
        window.Paint(canvas => canvas.DrawRect(0, 0, 64, 8, green));

        byte[] pixels = window.Graphics.ReadPixels();
        Assert.Equal((255, 0, 0), At(pixels, 64, 5, 5));
        Assert.Equal((0, 0, 255), At(pixels, 64, 60, 5));
        Assert.Equal((0, 255, 0), At(pixels, 64, 5, 30));
        window.Present();

        // Without a camera, its last picture must not stand behind the UI for ever.
        Assert.True(window.NeedsPaint);
        window.Paint(canvas => canvas.DrawRect(0, 0, 64, 8, green));
        Assert.Equal((0, 0, 0), At(window.Graphics.ReadPixels(), 64, 5, 5));
        window.Present();
        Assert.False(window.NeedsPaint);
    }

    [Fact]
    public void WhatNoCameraCoversIsBlack()
    {
        using DesktopWindow window = VirtualScreen.OpenWindow(64, 32);
        window.Graphics.SetTarget(null);
        window.Graphics.Clear(ClearFlags.All, new Color(1, 0, 0));
        window.Present();

        window.Graphics.SetViewport(new Rect(0, 0, 32, 32));
        window.Graphics.Clear(ClearFlags.All, new Color(0, 0, 1));

        byte[] pixels = window.Graphics.ReadPixels();
        Assert.Equal((0, 0, 255), At(pixels, 64, 5, 5));
        Assert.Equal((0, 0, 0), At(pixels, 64, 60, 5));
    }

    private static (int R, int G, int B) At(byte[] pixels, int width, int x, int y)
    {
        int start = ((y * width) + x) * 4;
        return (pixels[start], pixels[start + 1], pixels[start + 2]);
    }
}
