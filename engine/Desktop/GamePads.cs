using Engine.Input;
using SDL;
using static SDL.SDL3;

namespace Engine.Desktop;

/// <summary>Reports the game pads as keys: direction pad and left stick as the arrows, two buttons as confirm and cancel.</summary>
internal sealed unsafe class GamePads : IDisposable
{
    // The release threshold is lower than the press threshold, so that jitter near it doesn't repeat the key.
    private const int StickPress = short.MaxValue * 6 / 10;
    private const int StickRelease = short.MaxValue * 4 / 10;

    private readonly HashSet<(SDL_JoystickID Pad, bool IsStick, Key Key)> m_Held = [];
    private readonly bool m_IsStarted = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD);

    public GamePads()
    {
        if (!m_IsStarted)
        {
            EngineConsole.Warning($"Game pads can't be used: {SDL_GetError()}");
        }
    }

    /// <summary>Takes any of the desktop's events, and passes over those that are no pad's.</summary>
    public void Take(in SDL_Event source, UserInput input)
    {
        switch (source.Type)
        {
            case SDL_EventType.SDL_EVENT_GAMEPAD_ADDED:
                if (SDL_OpenGamepad(source.gdevice.which) == null)
                {
                    EngineConsole.Warning($"A game pad can't be used: {SDL_GetError()}");
                }

                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_REMOVED:
                // SDL has already sent release events for the buttons that were held.
                SDL_CloseGamepad(SDL_GetGamepadFromID(source.gdevice.which));
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN or SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_UP
                when KeyOf(source.gbutton.Button) is { } key:
                Hold((source.gbutton.which, false, key), source.gbutton.down, input);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_AXIS_MOTION when KeysOf(source.gaxis.Axis) is var (lower, higher):
                Lean((source.gaxis.which, true, lower), -source.gaxis.value, input);
                Lean((source.gaxis.which, true, higher), source.gaxis.value, input);
                break;
        }
    }

    /// <summary>Closes the pads that are still open too.</summary>
    public void Dispose()
    {
        if (m_IsStarted)
        {
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD);
        }
    }

    private void Lean((SDL_JoystickID, bool, Key) control, int amount, UserInput input) =>
        Hold(control, amount > (m_Held.Contains(control) ? StickRelease : StickPress), input);

    private void Hold((SDL_JoystickID, bool, Key Key) control, bool isDown, UserInput input)
    {
        if (isDown ? m_Held.Add(control) : m_Held.Remove(control))
        {
            input.Report(isDown ? InputEvent.KeyDown(control.Key) : InputEvent.KeyUp(control.Key));
        }
    }

    private static Key? KeyOf(SDL_GamepadButton button) => button switch
    {
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_SOUTH => Key.PadConfirm,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_EAST => Key.PadCancel,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_LEFT => Key.Left,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_RIGHT => Key.Right,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_UP => Key.Up,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_DOWN => Key.Down,
        _ => null,
    };

    private static (Key Lower, Key Higher)? KeysOf(SDL_GamepadAxis axis) => axis switch
    {
        SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTX => (Key.Left, Key.Right),
        SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTY => (Key.Up, Key.Down),
        _ => null,
    };
}
