using System.Numerics;

namespace Engine.Input;

public enum InputEventKind : byte
{
    PointerDown,
    PointerMove,
    PointerUp,
    PointerCancel,
    Wheel,
    KeyDown,
    KeyUp,
    Text,
    Composition,
}

/// <summary>
/// One thing that the person in front of the window did. The window reports them, tests inject them;
/// both through <see cref="UserInput.Report"/>. Positions are pixels from the bottom left of the drawing area.
/// </summary>
public readonly record struct InputEvent(InputEventKind Kind)
{
    /// <summary>The pointer number of the mouse; fingers count from 0.</summary>
    public const int Mouse = -1;

    public int Pointer { get; private init; }
    public PointerButton Button { get; private init; }
    public Vector2 Position { get; private init; }

    /// <summary>Wheel steps: y above 0 turns away from the person, x above 0 to the right.</summary>
    public Vector2 Wheel { get; private init; }

    public Key Key { get; private init; }
    public KeyModifiers Modifiers { get; private init; }

    /// <summary>The key was down already: the system repeats it while it is held.</summary>
    public bool IsRepeat { get; private init; }

    /// <summary>Typed text, or the text that an input method is still composing.</summary>
    public string Text { get; private init; } = "";

    /// <summary>The caret's place within a composition, in UTF-16 units.</summary>
    public int Caret { get; private init; }

    public static InputEvent PointerDown(Vector2 position, int pointer = Mouse, PointerButton button = PointerButton.Primary) =>
        new(InputEventKind.PointerDown) { Position = position, Pointer = pointer, Button = button };

    public static InputEvent PointerMove(Vector2 position, int pointer = Mouse) =>
        new(InputEventKind.PointerMove) { Position = position, Pointer = pointer };

    public static InputEvent PointerUp(Vector2 position, int pointer = Mouse, PointerButton button = PointerButton.Primary) =>
        new(InputEventKind.PointerUp) { Position = position, Pointer = pointer, Button = button };

    /// <summary>The system took the pointer away: the press ends without a click.</summary>
    public static InputEvent PointerCancel(int pointer = Mouse) =>
        new(InputEventKind.PointerCancel) { Pointer = pointer };

    public static InputEvent WheelTurn(Vector2 position, Vector2 steps) =>
        new(InputEventKind.Wheel) { Position = position, Wheel = steps, Pointer = Mouse };

    public static InputEvent KeyDown(Key key, KeyModifiers modifiers = KeyModifiers.None, bool isRepeat = false) =>
        new(InputEventKind.KeyDown) { Key = key, Modifiers = modifiers, IsRepeat = isRepeat };

    public static InputEvent KeyUp(Key key, KeyModifiers modifiers = KeyModifiers.None) =>
        new(InputEventKind.KeyUp) { Key = key, Modifiers = modifiers };

    public static InputEvent Typed(string text) => new(InputEventKind.Text) { Text = text };

    /// <summary>An empty text ends the composition.</summary>
    public static InputEvent Composing(string text, int caret) =>
        new(InputEventKind.Composition) { Text = text, Caret = caret };
}
