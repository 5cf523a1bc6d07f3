/*
 * Checks GraphicsDevice and the window that owns it on real OpenGL, by reading back pixels after
 * drawing, painting the UI and presenting. A frame goes in that order: device calls on
 * window.Graphics, then Paint for the UI on top, then Present. Each test opens its own window on
 * the virtual screen, and At picks single pixels out of what ReadPixels returns.
 */
using Engine.Desktop;
using Engine.Graphics;
using SDL;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine.Tests.Graphics;

public sealed class DeviceTests
{
    [Fact]
    public void UiIsPaintedOverWhatTheDeviceDrew()
    {
        using DesktopWindow window = VirtualScreen.OpenWindow(64, 32);
        window.Graphics.SetTarget(null);
        // A clear is limited to the viewport, so the two halves get different colours.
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
        // The UI's bar lies at the top of the canvas, yet is found at y = 30 of 32: ReadPixels
        // starts with the bottom row.
        Assert.Equal((0, 255, 0), At(pixels, 64, 5, 30));
        window.Present();

        // Without a camera, its last picture must not stand behind the UI for ever.
        Assert.True(window.NeedsPaint);
        // Nothing was drawn by the device since Present, so the red must give way to black. Only
        // once that is presented does the window need no more painting.
        window.Paint(canvas => canvas.DrawRect(0, 0, 64, 8, green));
        Assert.Equal((0, 0, 0), At(window.Graphics.ReadPixels(), 64, 5, 5));
        window.Present();
        Assert.False(window.NeedsPaint);
    }

    [Fact]
    public void ClearingTheDepthNeedsNoFunctionOfALaterOpenGl()
    {
        using DesktopWindow window = VirtualScreen.OpenWindow(64, 32);
        // This loader hides glClearDepthf, so the device has to clear the depth by another
        // function. The window only lends its context.
        using var device = new GraphicsDevice(name => name == "glClearDepthf" ? 0 : SDL3.SDL_GL_GetProcAddress(name));
        Assert.Null(Record.Exception(() => device.Clear(ClearFlags.All, Color.Black)));
    }

    [Fact]
    public void WhatNoCameraCoversIsBlack()
    {
        using DesktopWindow window = VirtualScreen.OpenWindow(64, 32);
        // The first frame is red all over, so red on the right half of the second would be a
        // leftover.
        window.Graphics.SetTarget(null);
        window.Graphics.Clear(ClearFlags.All, new Color(1, 0, 0));
        window.Present();

        window.Graphics.SetViewport(new Rect(0, 0, 32, 32));
        window.Graphics.Clear(ClearFlags.All, new Color(0, 0, 1));

        byte[] pixels = window.Graphics.ReadPixels();
        Assert.Equal((0, 0, 255), At(pixels, 64, 5, 5));
        Assert.Equal((0, 0, 0), At(pixels, 64, 60, 5));
    }

    [Fact]
    public void AnErrorOfOpenGlIsLoggedThoughTheUiIsPaintedAfterIt()
    {
        using DesktopWindow window = VirtualScreen.OpenWindow(64, 32);
        using var gl = GL.GetApi(name => SDL3.SDL_GL_GetProcAddress(name));
        var log = new List<string>();
        void Listen(ConsoleMessage message) => log.Add(message.Text);
        EngineConsole.Written += Listen;
        // 1 is no capability, so OpenGL keeps an InvalidEnum until somebody asks for it. The UI's
        // own calls must not swallow it first.
        gl.Enable((EnableCap)1);
        // Asking for an error clears it, so the second frame must add no line to the log.
        for (int frame = 0; frame < 2; frame++)
        {
            var texture = new Texture2D(1, 1, TextureFormat.Rgba32, [255, 0, 0, 255]);
            window.Paint(canvas => canvas.DrawImage(texture.Image, 0, 0, SKSamplingOptions.Default));
            window.Present();
        }

        EngineConsole.Written -= Listen;
        Assert.Equal(["[GraphicsDevice] OpenGL reports InvalidEnum."], log);
    }

    [Fact]
    public void ARenderTextureStartsClearedAndTakesNothingOnceDestroyed()
    {
        using DesktopWindow window = VirtualScreen.OpenWindow(64, 32);
        GraphicsDevice device = window.Graphics;
        device.SetTarget(null);
        device.Clear(ClearFlags.All, new Color(0, 0, 1));
        for (int i = 0; i < 5; i++)
        {
            // Each may get the memory of the one before.
            var target = new RenderTexture(64, 32);
            device.SetTarget(target);
            // -1 means that no byte differs from zero, alpha included. The white clear below would
            // show up here in the next round if memory were reused uncleared.
            Assert.Equal(-1, device.ReadPixels(target).IndexOfAnyExcept((byte)0));
            device.Clear(ClearFlags.All, Color.White);
            target.Destroy();
            // Ending the frame is what lets the count of live objects be 0 below.
            device.EndFrame();

            // The destroyed texture is still the target. Neither this clear nor the copy may reach
            // the window, which has to stay blue.
            device.Clear(ClearFlags.All, Color.White);
            device.Copy(target, null);
            Assert.Throws<InvalidOperationException>(() => device.ReadPixels(target));
            Assert.Equal(((0, 0, 255), 0), (At(device.ReadPixels(), 64, 5, 5), device.Counters.LiveObjects));
        }
    }

    [Fact]
    public void TheUiShowsAPictureThatIsTooLargeForTheDevice()
    {
        using DesktopWindow window = VirtualScreen.OpenWindow(64, 32);
        // One texel more than the device can hold in a texture, so the picture can't be drawn from
        // a single one as it is.
        int width = window.Graphics.MaxTextureSize + 1;
        var texture = new Texture2D(width, 4, TextureFormat.Rgba32, [.. Enumerable.Repeat((byte)255, width * 16)]);
        var sampling = new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear);
        window.Paint(canvas => canvas.DrawImage(texture.Image, SKRect.Create(64, 32), sampling));
        Assert.Equal((255, 255, 255), At(window.Graphics.ReadPixels(), 64, 5, 5));
    }

    /// <summary>
    /// Gives a pixel without its alpha from rows of four bytes each: (60, 5) at a width of 64
    /// starts at byte (5 * 64 + 60) * 4 = 1520.
    /// </summary>
    private static (int R, int G, int B) At(byte[] pixels, int width, int x, int y)
    {
        int start = ((y * width) + x) * 4;
        return (pixels[start], pixels[start + 1], pixels[start + 2]);
    }
}
