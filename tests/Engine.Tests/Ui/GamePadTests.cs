/*
 * Drives an SDL virtual joystick through a desktop window and checks the key events that the
 * loop's input reports for its buttons and left stick. Press and Lean set one button or axis and
 * then call Keys, which runs frames and joins the key events seen in them. Each expected string
 * thus holds only what changed since the previous call, while keys still held carry over to the
 * later steps.
 */
using Engine.Desktop;
using Engine.Input;
using Engine.Tests.Graphics;
using SDL;
using static SDL.SDL3;

namespace Engine.Tests.Ui;

public sealed unsafe class GamePadTests
{
    [Fact]
    public void APadThatIsPluggedInReportsKeysAndHoldsNoneOnceItIsPulledOut()
    {
        // Nothing gives a window the focus on the virtual screen.
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"u8);
        using var loop = new GameLoop();
        using DesktopWindow window = VirtualScreen.OpenWindow(200, 200);
        var driver = new WindowDriver(loop, window);
        var description = new SDL_VirtualJoystickDesc
        {
            version = (uint)sizeof(SDL_VirtualJoystickDesc),
            type = (ushort)SDL_JoystickType.SDL_JOYSTICK_TYPE_GAMEPAD,
            naxes = 2,
            nbuttons = 15,
        };
        SDL_JoystickID id = SDL_AttachVirtualJoystick(&description);
        Assert.Equal("", Keys());
        SDL_Joystick* pad = SDL_GetJoystickFromID(id);

        Assert.Equal("KeyDown Down", Press(SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_DOWN, true));
        Assert.Equal("KeyUp Down", Press(SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_DOWN, false));
        Assert.Equal("", Press(SDL_GamepadButton.SDL_GAMEPAD_BUTTON_NORTH, true));
        Assert.Equal("KeyDown PadConfirm", Press(SDL_GamepadButton.SDL_GAMEPAD_BUTTON_SOUTH, true));
        // Pressing takes a further lean than holding: 16000 of 32767 does nothing from rest, 30000
        // presses Right, and going back to 16000 keeps it held, so the second 30000 reports
        // nothing. Swinging to short.MinValue presses Left before it lets go of Right.
        Assert.Equal(
            ["", "KeyDown Right", "", "", "KeyDown Left, KeyUp Right"],
            [Lean(16000), Lean(30000), Lean(16000), Lean(30000), Lean(short.MinValue)]);

        // South and the full lean to the left are still held here, so pulling the pad out has two
        // keys to let go.
        SDL_DetachVirtualJoystick(id);
        Assert.Equal("KeyUp Left, KeyUp PadConfirm", Keys());

        string Press(SDL_GamepadButton button, bool isDown)
        {
            SDL_SetJoystickVirtualButton(pad, (int)button, isDown);
            return Keys();
        }

        string Lean(short amount)
        {
            SDL_SetJoystickVirtualAxis(pad, (int)SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTX, amount);
            return Keys();
        }

        string Keys()
        {
            // The desktop looks at the pads once for each run through its queue, and one may have been left half done.
            List<InputEvent> events = [];
            for (int i = 0; i < 2; i++)
            {
                driver.RunFrame(1 / 60f);
                events.AddRange(loop.Input.Events);
            }

            return string.Join(", ", events.Where(e => e.Key != Key.None).Select(e => $"{e.Kind} {e.Key}"));
        }
    }
}
