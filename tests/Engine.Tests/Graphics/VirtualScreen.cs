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

    /// <summary>Starts one more, for another process to use.</summary>
    public static Process StartServer(out string display, int width, int height, params string[] options)
    {
        var start = new ProcessStartInfo(
            "Xvfb", ["-displayfd", "1", "-nolisten", "tcp", "-screen", "0", $"{width}x{height}x24", .. options])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        Process server = Process.Start(start)!;
        display = ":" + (server.StandardOutput.ReadLine()
            ?? throw new InvalidOperationException($"Xvfb didn't start: {server.StandardError.ReadToEnd()}"));
        return server;
    }

    private static string Start()
    {
        // It stops by itself when the last client has gone, even one that was killed.
        using Process server = StartServer(out string display, 1280, 1024, "-terminate");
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
