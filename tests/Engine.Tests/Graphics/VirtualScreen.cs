using System.Diagnostics;
using Engine.Desktop;
using SDL;

namespace Engine.Tests.Graphics;

/// <summary>An X server without a screen, so that tests can open real windows anywhere. It ends with the test run.</summary>
internal static class VirtualScreen
{
    private static readonly Lazy<string> s_Display = new(Start);

    /// <summary>What tools that look at the screen or type on it need to find it.</summary>
    public static string Display => s_Display.Value;

    public static DesktopWindow OpenWindow(int width, int height)
    {
        _ = Display;
        return new DesktopWindow("test", width, height);
    }

    private static string Start()
    {
        // It stops by itself when the last client has gone, even one that was killed.
        var start = new ProcessStartInfo("Xvfb", "-displayfd 1 -terminate -nolisten tcp -screen 0 1280x1024x24")
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        using Process server = Process.Start(start)!;
        string display = $":{server.StandardOutput.ReadLine() ?? throw new InvalidOperationException($"Xvfb didn't start: {server.StandardError.ReadToEnd()}")}";
        SDL3.SDL_setenv_unsafe("DISPLAY", display, 1);
        SDL3.SDL_setenv_unsafe("SDL_VIDEO_DRIVER", "x11", 1);

        // One client that stays, so that the server outlives each single window.
        if (!SDL3.SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            throw new InvalidOperationException($"The virtual screen can't be used: {SDL3.SDL_GetError()}");
        }
        return display;
    }
}
