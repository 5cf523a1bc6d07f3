using System.Numerics;
using Engine.Input;

namespace Engine.Ui;

/// <summary>A pointer and what it does to the UI. From press to release it is the same object.</summary>
public sealed class PointerEvent(int pointer, PointerButton button)
{
    /// <summary>Below 0 for the mouse, else the finger's number.</summary>
    public int Pointer { get; } = pointer;

    public PointerButton Button { get; } = button;

    /// <summary>In pixels of the screen, from the lower left.</summary>
    public Vector2 Position { get; internal set; }

    public Vector2 PressPosition { get; internal set; }

    /// <summary>Steps of the wheel; y above 0 asks for what lies above.</summary>
    public Vector2 Wheel { get; internal set; }

    /// <summary>The topmost object under the pointer.</summary>
    public SceneObject? Hit { get; internal set; }

    /// <summary>What has taken the press and will get its end.</summary>
    public SceneObject? Pressed { get; internal set; }

    /// <summary>What the pointer drags now.</summary>
    public SceneObject? Dragged { get; internal set; }

    /// <summary>Whether the release may still be a click: a drag has not begun.</summary>
    public bool CanClick { get; internal set; }

    /// <summary>Whether it has moved farther from the press position than the click tolerance.</summary>
    internal bool HasMoved { get; set; }

    internal SceneObject? ClickTarget { get; set; }

    internal SceneObject? DragTarget { get; set; }
}
