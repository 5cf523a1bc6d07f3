/*
 * Translates one SDL event at a time into an InputEvent, or into null when the event has no
 * counterpart here. DesktopWindow.PumpEvents calls Translate for the events it doesn't handle
 * itself, and passes the window's current size and pixel density, which the positions depend on.
 * Mouse, key and text events are translated from the event alone. Touches also need the list of
 * fingers, so the events of a touch must reach the same instance in order, from down through
 * motion to up or cancel.
 */
using System.Numerics;
using Engine.Input;
using SDL;

namespace Engine.Desktop;

/// <summary>Turns the desktop's events into ours: pixels, from the bottom left corner.</summary>
internal sealed class DesktopEvents
{
    /// <summary>
    /// The index is the pointer number given to a finger, and a default entry is a free number.
    /// Entries are blanked and not removed, since removal would renumber the fingers still down.
    /// </summary>
    private readonly List<SDL_FingerID> m_Fingers = [];

    /// <summary>
    /// Null means there is nothing to report. Mouse buttons that ButtonOf doesn't know fail their
    /// guard and end there too, whereas unknown keys are still reported, as Key.None.
    /// </summary>
    public InputEvent? Translate(in SDL_Event source, Vector2 size, float density)
    {
        switch (source.Type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                return InputEvent.PointerMove(At(source.motion.x, source.motion.y));
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when ButtonOf(source.button) is { } down:
                return InputEvent.PointerDown(At(source.button.x, source.button.y), button: down);
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when ButtonOf(source.button) is { } up:
                return InputEvent.PointerUp(At(source.button.x, source.button.y), button: up);
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                return InputEvent.WheelTurn(At(source.wheel.mouse_x, source.wheel.mouse_y), new Vector2(source.wheel.x, source.wheel.y));
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                return InputEvent.PointerDown(Touched(source.tfinger), NumberOf(source.tfinger.fingerID));
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                return InputEvent.PointerMove(Touched(source.tfinger), NumberOf(source.tfinger.fingerID));
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                return InputEvent.PointerUp(Touched(source.tfinger), Lift(source.tfinger.fingerID));
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                return InputEvent.PointerCancel(Lift(source.tfinger.fingerID));
            case SDL_EventType.SDL_EVENT_KEY_DOWN:
                return InputEvent.KeyDown(KeyOf(source.key.key), ModifiersOf(source.key.mod), source.key.repeat);
            case SDL_EventType.SDL_EVENT_KEY_UP:
                return InputEvent.KeyUp(KeyOf(source.key.key), ModifiersOf(source.key.mod));
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                return InputEvent.Typed(source.text.GetText() ?? "");
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                string text = source.edit.GetText() ?? "";
                // The caret is passed on as an index into the UTF-16 string, hence the conversion
                // from SDL's count.
                return InputEvent.Composing(text, CaretOf(text, source.edit.start));
            default:
                return null;
        }

        // SDL measures the mouse in window units from the top. With a height of 1200 pixels and a
        // density of 2, y = 100 becomes 1200 - 200 = 1000.
        Vector2 At(float x, float y) => new(x * density, size.Y - y * density);

        // SDL gives touches as fractions of the window, from 0 to 1, so they are scaled by the
        // size in pixels and the density plays no part.
        Vector2 Touched(in SDL_TouchFingerEvent finger) => new(finger.x * size.X, (1 - finger.y) * size.Y);
    }

    /// <summary>The lowest number that no finger on the screen has, kept until it is lifted.</summary>
    private int NumberOf(SDL_FingerID finger)
    {
        int number = m_Fingers.IndexOf(finger);
        if (number < 0)
        {
            // With fingers 0 and 1 down, lifting the first blanks entry 0; the next finger takes 0
            // while the other keeps 1. The list grows only when no entry is blank.
            number = m_Fingers.IndexOf(default);
            if (number < 0)
            {
                number = m_Fingers.Count;
                m_Fingers.Add(default);
            }

            m_Fingers[number] = finger;
        }

        return number;
    }

    /// <summary>
    /// Returns the number the finger had and frees it for the next touch, so it may be called only
    /// once per touch, when it ends.
    /// </summary>
    private int Lift(SDL_FingerID finger)
    {
        int number = NumberOf(finger);
        m_Fingers[number] = default;
        return number;
    }

    // SDL counts code points, and gives -1 when the input method reports no caret.
    private static int CaretOf(string text, int codePoints)
    {
        if (codePoints < 0)
        {
            return text.Length;
        }

        int caret = 0;
        for (; codePoints > 0 && caret < text.Length; codePoints--)
        {
            // A character outside the basic plane is one code point but two chars: in "a😀b", 2
            // code points give index 3. The loop's bound keeps a count that is too large at the
            // end of the text.
            caret += char.IsSurrogatePair(text, caret) ? 2 : 1;
        }

        return caret;
    }

    private static PointerButton? ButtonOf(in SDL_MouseButtonEvent source) => source.Button switch
    {
        SDLButton.SDL_BUTTON_LEFT => PointerButton.Primary,
        SDLButton.SDL_BUTTON_RIGHT => PointerButton.Secondary,
        SDLButton.SDL_BUTTON_MIDDLE => PointerButton.Middle,
        _ => null,
    };

    /// <summary>
    /// SDL's masks each combine the left and right key, so either one sets the modifier.
    /// </summary>
    private static KeyModifiers ModifiersOf(SDL_Keymod source) =>
        ((source & SDL_Keymod.SDL_KMOD_SHIFT) != 0 ? KeyModifiers.Shift : 0)
        | ((source & SDL_Keymod.SDL_KMOD_CTRL) != 0 ? KeyModifiers.Control : 0)
        | ((source & SDL_Keymod.SDL_KMOD_ALT) != 0 ? KeyModifiers.Alt : 0)
        | ((source & SDL_Keymod.SDL_KMOD_GUI) != 0 ? KeyModifiers.Command : 0);

    private static Key KeyOf(SDL_Keycode code) => code switch
    {
        >= SDL_Keycode.SDLK_A and <= SDL_Keycode.SDLK_Z => Offset(Key.A, code - SDL_Keycode.SDLK_A),
        >= SDL_Keycode.SDLK_0 and <= SDL_Keycode.SDLK_9 => Offset(Key.D0, code - SDL_Keycode.SDLK_0),
        >= SDL_Keycode.SDLK_F1 and <= SDL_Keycode.SDLK_F12 => Offset(Key.F1, code - SDL_Keycode.SDLK_F1),
        SDL_Keycode.SDLK_LEFT => Key.Left,
        SDL_Keycode.SDLK_RIGHT => Key.Right,
        SDL_Keycode.SDLK_UP => Key.Up,
        SDL_Keycode.SDLK_DOWN => Key.Down,
        SDL_Keycode.SDLK_HOME => Key.Home,
        SDL_Keycode.SDLK_END => Key.End,
        SDL_Keycode.SDLK_PAGEUP => Key.PageUp,
        SDL_Keycode.SDLK_PAGEDOWN => Key.PageDown,
        SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_KP_ENTER => Key.Enter,
        SDL_Keycode.SDLK_ESCAPE => Key.Escape,
        SDL_Keycode.SDLK_TAB => Key.Tab,
        SDL_Keycode.SDLK_SPACE => Key.Space,
        SDL_Keycode.SDLK_BACKSPACE => Key.Backspace,
        SDL_Keycode.SDLK_DELETE => Key.Delete,
        SDL_Keycode.SDLK_LSHIFT or SDL_Keycode.SDLK_RSHIFT => Key.Shift,
        SDL_Keycode.SDLK_LCTRL or SDL_Keycode.SDLK_RCTRL => Key.Control,
        SDL_Keycode.SDLK_LALT or SDL_Keycode.SDLK_RALT => Key.Alt,
        SDL_Keycode.SDLK_LGUI or SDL_Keycode.SDLK_RGUI => Key.Command,
        _ => Key.None,
    };

    /// <summary>
    /// Relies on Key listing its letters, digits and function keys without gaps in SDL's order:
    /// SDLK_C is 2 after SDLK_A, so it becomes Key.A + 2.
    /// </summary>
    private static Key Offset(Key first, uint by) => (Key)((uint)first + by);
}
