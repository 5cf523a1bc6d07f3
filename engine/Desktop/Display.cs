using System.Numerics;
using Engine.Graphics;
using Engine.Input;
using SkiaSharp;

namespace Engine.Desktop;

/// <summary>What the game is seen on: a native window, or a picture in memory.</summary>
public abstract class Display : IDisposable
{
    /// <summary>In pixels.</summary>
    public abstract Vector2 Size { get; }

    /// <summary>How many pixels the person wants for one unit of size: 1, or more on a dense screen.</summary>
    public abstract float Scale { get; }

    /// <summary>None where only the UI is drawn.</summary>
    public virtual GraphicsDevice? Graphics => null;

    /// <summary>
    /// What was painted before is gone or covered: cameras have drawn into this frame, or the window has changed.
    /// As long as this is false and nothing has changed, there is no need to paint.
    /// </summary>
    public abstract bool NeedsPaint { get; }

    /// <summary>
    /// Lets the painter draw the whole UI, over what the cameras drew in this frame or else over black.
    /// The canvas is valid only during the call.
    /// </summary>
    public abstract void Paint(Action<SKCanvas> painter);

    /// <summary>Reports what the person did since the last call.</summary>
    public virtual void PumpEvents(UserInput input)
    {
    }

    /// <summary>Shows the frame. One in which nothing was drawn leaves the last standing.</summary>
    public virtual void Present()
    {
    }

    /// <summary>Turns text input on; the input method puts its list beside the caret.</summary>
    public abstract void StartTextInput(Rect caret);

    public abstract void StopTextInput();

    public abstract void Dispose();
}
