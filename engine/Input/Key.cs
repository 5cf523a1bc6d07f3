namespace Engine.Input;

public enum Key : byte
{
    None,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    D0, D1, D2, D3, D4, D5, D6, D7, D8, D9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Left, Right, Up, Down, Home, End, PageUp, PageDown,
    Enter, Escape, Tab, Space, Backspace, Delete,
    Shift, Control, Alt, Command,

    /// <summary>A game pad's confirming and cancelling buttons; its direction pad and left stick report the arrow keys.</summary>
    PadConfirm, PadCancel,
}

[Flags]
public enum KeyModifiers : byte
{
    None = 0,
    Shift = 1,
    Control = 2,
    Alt = 4,
    Command = 8,
}

public enum PointerButton : byte
{
    Primary,
    Secondary,
    Middle,
}
