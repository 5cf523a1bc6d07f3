using System.Numerics;
using Engine.Graphics;
using Engine.Input;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine.Desktop;

/// <summary>A native window with an OpenGL context that the cameras and the UI's canvas share.</summary>
public sealed unsafe class DesktopWindow : IDisposable
{
    private readonly SDL_Window* m_Window;
    private readonly SDL_GLContextState* m_GlContext;
    private readonly GraphicsDevice m_Graphics;
    private readonly DesktopEvents m_Events = new();
    private readonly GamePads m_Pads;
    private readonly bool m_WaitsForScreen;
    private Vector2 m_Size;
    private bool m_IsExposed = true;
    private bool m_IsPainted;
    private bool m_ShowsCameras;
    private bool m_WasShown;

    /// <param name="title">Shown by the desktop.</param>
    /// <param name="width">In units of a screen of usual density; a dense one gets more pixels, a small one fewer.</param>
    /// <param name="height">As the width.</param>
    /// <exception cref="PlatformNotSupportedException">There is no screen, or no driver for OpenGL 3.3.</exception>
    public DesktopWindow(string title, int width, int height)
    {
        // We draw the input method's composition ourselves. A touch must not also arrive as a mouse event, nor a pen as a
        // touch. The click that focuses the window counts as a click.
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        Check(SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO), "start the desktop's video system");
        try
        {
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DOUBLEBUFFER, 1);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 24);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);

            SDL_WindowFlags flags = SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE
                | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
            float fit = ScaleFor(width, height);
            m_Window = SDL_CreateWindow(title, (int)(width * fit), (int)(height * fit), flags);
            Check(m_Window != null, "open a window");
            m_GlContext = SDL_GL_CreateContext(m_Window);
            Check(m_GlContext != null, "get an OpenGL 3.3 context");
            m_WaitsForScreen = SDL_GL_SetSwapInterval(1);

            m_Graphics = new GraphicsDevice(name => SDL_GL_GetProcAddress(name));
            Clipboard.Connect(() => SDL_GetClipboardText() ?? "", text => SDL_SetClipboardText(text));
            m_Pads = new GamePads();
            MeasureSize();
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    /// <summary>In pixels.</summary>
    public Vector2 Size => m_Size;

    public GraphicsDevice Graphics => m_Graphics;

    /// <summary>
    /// What was painted before is gone or covered: cameras have drawn into this frame or the last, or the window has changed.
    /// As long as this is false and nothing has changed, there is no need to paint.
    /// </summary>
    public bool NeedsPaint => m_IsExposed || m_ShowsCameras || m_Graphics.HasDrawnToScreen;

    /// <summary>The person wants to close the window; nothing closes it by itself.</summary>
    public bool IsCloseRequested { get; private set; }

    /// <summary>Reports what the person did since the last call.</summary>
    public void PumpEvents(UserInput input)
    {
        SDL_Event source;
        while (SDL_PollEvent(&source))
        {
            switch (source.Type)
            {
                case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                    MeasureSize();
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED:
                    m_IsExposed = true;
                    break;
                case SDL_EventType.SDL_EVENT_QUIT:
                case SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                    IsCloseRequested = true;
                    break;
                default:
                    m_Pads.Take(source, input);
                    if (m_Events.Translate(source, m_Size, SDL_GetWindowPixelDensity(m_Window)) is { } translated)
                    {
                        input.Report(translated);
                    }

                    break;
            }
        }
    }

    /// <summary>
    /// Lets the painter draw the whole UI, over what the cameras drew in this frame or else over black.
    /// The canvas is valid only during the call.
    /// </summary>
    public void Paint(Action<SKCanvas> painter)
    {
        if (!m_Graphics.HasDrawnToScreen)
        {
            m_Graphics.PaintScreen(static canvas => canvas.Clear(SKColors.Black));
        }

        m_Graphics.PaintScreen(painter);
        m_IsPainted = true;
    }

    /// <summary>Shows the frame. If nothing was drawn, the previous frame stays on the screen.</summary>
    public void Present()
    {
        m_WasShown = m_IsPainted || m_Graphics.HasDrawnToScreen;
        if (m_WasShown)
        {
            SDL_GL_SwapWindow(m_Window);
            m_IsPainted = false;
            m_IsExposed = false;
            m_ShowsCameras = m_Graphics.HasDrawnToScreen;
        }

        m_Graphics.EndFrame();
    }

    /// <summary>Turns text input on; the input method puts its list beside the caret.</summary>
    public void StartTextInput(Rect caret)
    {
        float density = SDL_GetWindowPixelDensity(m_Window);
        var area = new SDL_Rect
        {
            x = (int)(caret.X / density),
            y = (int)((m_Size.Y - caret.Y - caret.Height) / density),
            w = Math.Max(1, (int)(caret.Width / density)),
            h = Math.Max(1, (int)(caret.Height / density)),
        };
        SDL_SetTextInputArea(m_Window, &area, 0);
        SDL_StartTextInput(m_Window);
    }

    public void StopTextInput() => SDL_StopTextInput(m_Window);

    public void Dispose()
    {
        Clipboard.Disconnect();
        m_Pads?.Dispose();
        m_Graphics?.Dispose();
        if (m_GlContext != null)
        {
            SDL_GL_DestroyContext(m_GlContext);
        }

        if (m_Window != null)
        {
            SDL_DestroyWindow(m_Window);
        }

        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    /// <summary>Sleeps for the rest of the frame period, unless the buffer swap has already waited for the screen.</summary>
    internal void KeepPace(TimeSpan spent)
    {
        // Asked anew for each frame: the window may be moved to another screen.
        SDL_DisplayMode* mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(m_Window));
        TimeSpan pause = FramePace.PauseAfter(spent, mode == null ? 0 : mode->refresh_rate, m_WasShown && m_WaitsForScreen);
        if (pause > TimeSpan.Zero)
        {
            SDL_DelayNS((ulong)pause.TotalNanoseconds);
        }
    }

    /// <summary>The desktop's display scale, reduced if the window wouldn't fit on the screen.</summary>
    private static float ScaleFor(int width, int height)
    {
        SDL_DisplayID display = SDL_GetPrimaryDisplay();
        float wanted = Math.Max(1, SDL_GetDisplayContentScale(display));
        SDL_Rect free;
        if (!SDL_GetDisplayUsableBounds(display, &free))
        {
            return wanted;
        }

        // The title bar takes some of the height.
        const float forContent = 0.95f;
        return Math.Min(wanted, Math.Min(free.w / (float)width, free.h * forContent / height));
    }

    private void MeasureSize()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(m_Window, &width, &height);
        // A minimised window may have none.
        (width, height) = (Math.Max(1, width), Math.Max(1, height));
        m_Size = new Vector2(width, height);
        m_Graphics.ScreenWidth = width;
        m_Graphics.ScreenHeight = height;
        m_IsExposed = true;
    }

    private static void Check(bool success, string what)
    {
        if (!success)
        {
            throw new PlatformNotSupportedException($"Couldn't {what}: {SDL_GetError()}");
        }
    }
}
