using System.Diagnostics;
using Engine.Input;
using Engine.Rendering;
using Engine.Ui;

namespace Engine.Desktop;

/// <summary>Runs a loop's frames in a window: the person's input goes in, the picture comes out.</summary>
public sealed class WindowDriver
{
    private readonly GameLoop m_Loop;
    private readonly DesktopWindow m_Window;
    private Rect? m_TextCaret;

    public WindowDriver(GameLoop loop, DesktopWindow window)
    {
        m_Loop = loop;
        m_Window = window;
        FollowSize();
        loop.World.Rendering.Device = window.Graphics;
        loop.Attach(LoopPhase.OverlayUi, Paint);
        loop.Attach(LoopPhase.Present, window.Present);
    }

    public void RunFrame(float deltaSeconds)
    {
        m_Window.PumpEvents(m_Loop.Input);
        FollowSize();
        m_Loop.RunFrame(deltaSeconds);
        FollowCaret();
    }

    /// <summary>Runs in real time until the condition holds.</summary>
    public void RunUntil(Func<bool> isDone)
    {
        var clock = Stopwatch.StartNew();
        TimeSpan last = clock.Elapsed;
        while (!isDone())
        {
            TimeSpan now = clock.Elapsed;

            // After a pause, as when the window is moved, the game goes on where it was.
            RunFrame((float)Math.Min((now - last).TotalSeconds, 0.1));
            last = now;
            m_Window.KeepPace(clock.Elapsed - now);
        }
    }

    private void FollowSize()
    {
        if (AppFacts.ScreenSize != m_Window.Size)
        {
            AppFacts.ScreenSize = m_Window.Size;
            AppFacts.SafeArea = new Rect(0, 0, m_Window.Size.X, m_Window.Size.Y);
        }
    }

    private void Paint()
    {
        if (m_Loop.Ui.NeedsPaint || m_Window.NeedsPaint)
        {
            m_Window.Paint(m_Loop.Ui.Paint);
        }
    }

    private void FollowCaret()
    {
        Rect? caret = m_Loop.Input.TextCaret;
        if (caret == m_TextCaret)
        {
            return;
        }

        m_TextCaret = caret;
        if (caret is { } place)
        {
            m_Window.StartTextInput(place);
        }
        else
        {
            m_Window.StopTextInput();
        }
    }
}
