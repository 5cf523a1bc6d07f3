/*
 * Goes through the input events in order and keeps one PointerEvent for each held button of each
 * pointer, from press to release. Press picks the targets for click, drag and press once; Follow
 * updates the position and may begin a drag; Release ends the press, may send a click and ends the
 * drag. Cancelling goes through Release too, with the click ruled out. Hovering is tracked per
 * pointer, not per button, and is refreshed by presses, by moves and when a finger lifts.
 */
using System.Numerics;
using Engine.Input;

namespace Engine.Ui;

/// <summary>Turns what pointers do into events of the objects under them.</summary>
internal sealed class PointerRouter(GameLoop loop, UiSystem ui)
{
    /// <summary>
    /// Keyed by pointer and button, so two mouse buttons held together are separate presses with
    /// their own targets.
    /// </summary>
    private readonly Dictionary<(int, PointerButton), PointerEvent> m_Presses = [];
    /// <summary>
    /// Made on first use. A finger's entry goes when it lifts, while the mouse keeps its own.
    /// </summary>
    private readonly Dictionary<int, Hover> m_Hovers = [];
    private readonly UserInput m_Input = loop.Input;

    public void Run()
    {
        for (int i = 0; i < m_Input.Events.Count; i++)
        {
            InputEvent input = m_Input.Events[i];
            switch (input.Kind)
            {
                case InputEventKind.PointerDown:
                    Press(input);
                    break;
                case InputEventKind.PointerMove:
                    Move(input);
                    break;
                case InputEventKind.PointerUp:
                    // A release without a known press is ignored. Following to the last position
                    // first lets a drag get its final OnDrag before it ends.
                    if (m_Presses.Remove((input.Pointer, input.Button), out PointerEvent? pressed))
                    {
                        Follow(pressed, input.Position);
                        Release(pressed);
                    }

                    break;
                case InputEventKind.PointerCancel:
                    Cancel(input.Pointer);
                    break;
                case InputEventKind.Wheel:
                    var wheel = new PointerEvent(input.Pointer, PointerButton.Middle)
                    {
                        Position = input.Position,
                        Wheel = input.Wheel,
                        Hit = ui.Hit(input.Position),
                    };
                    // The wheel acts on what lies under the pointer, whatever is pressed or
                    // selected.
                    EventTargets.Send<IWheelTarget, PointerEvent>(
                        EventTargets.Nearest<IWheelTarget>(wheel.Hit), wheel, static (t, e) => t.OnWheel(e));
                    break;
            }
        }
    }

    private void Press(in InputEvent input)
    {
        var pointer = new PointerEvent(input.Pointer, input.Button)
        {
            Position = input.Position,
            PressPosition = input.Position,
            Hit = ui.Hit(input.Position),
            CanClick = true,
        };
        m_Presses[(input.Pointer, input.Button)] = pointer;
        SetHover(pointer);
        pointer.ClickTarget = EventTargets.Nearest<IClickTarget>(pointer.Hit);
        pointer.DragTarget = EventTargets.Nearest<IDragTarget>(pointer.Hit);
        // If nothing takes presses, the click target stands in, so that Follow and BeginDrag can
        // compare against it.
        pointer.Pressed = EventTargets.Nearest<IPressTarget>(pointer.Hit) ?? pointer.ClickTarget;
        // A press anywhere but on the selected object clears the selection. This comes before
        // OnPointerDown, so a handler can still select something afterwards.
        if (ui.Selection.Selected != EventTargets.Nearest<ISelectTarget>(pointer.Hit))
        {
            ui.Selection.Select(null);
        }

        EventTargets.Send<IPressTarget, PointerEvent>(pointer.Pressed, pointer, static (t, e) => t.OnPointerDown(e));
    }

    private void Move(in InputEvent input)
    {
        bool isPressed = false;
        ReadOnlySpan<PointerButton> buttons = [PointerButton.Primary, PointerButton.Secondary, PointerButton.Middle];
        foreach (PointerButton button in buttons)
        {
            if (m_Presses.TryGetValue((input.Pointer, button), out PointerEvent? pressed))
            {
                isPressed = true;
                Follow(pressed, input.Position);
            }
        }

        // While a button is held, Follow decides about hovering; this short-lived event only
        // serves a pointer that presses nothing.
        if (!isPressed)
        {
            SetHover(new PointerEvent(input.Pointer, PointerButton.Primary) { Position = input.Position, Hit = ui.Hit(input.Position) });
        }
    }

    private void Follow(PointerEvent pointer, Vector2 position)
    {
        if (pointer.Position == position)
        {
            return;
        }

        pointer.Position = position;
        // Stays set once the distance has been exceeded, even if the pointer comes back to where
        // it was pressed.
        pointer.HasMoved |= Vector2.Distance(position, pointer.PressPosition) > ui.Tremble;

        // A button that shrinks from under the pointer is still pressed.
        if (pointer.HasMoved)
        {
            pointer.Hit = ui.Hit(position);
            SetHover(pointer);
        }

        // What can't be clicked, like a slider, follows from the first pixel.
        bool canOnlyBeDragged = pointer.DragTarget == pointer.Pressed && pointer.DragTarget != pointer.ClickTarget;
        // Only the primary button drags, and a drag begins once per press. A button inside a list
        // has the list as its drag target, so the pointer must first pass the tolerance; a slider
        // is both pressed and dragged, and starts at once.
        if (pointer.Dragged == null && pointer.Button == PointerButton.Primary && pointer.DragTarget.IsAlive()
            && (pointer.HasMoved || canOnlyBeDragged))
        {
            BeginDrag(pointer);
        }

        // The move that begins a drag also sends the first OnDrag, right after OnDragBegin.
        if (pointer.Dragged != null)
        {
            EventTargets.Send<IDragTarget, PointerEvent>(pointer.Dragged, pointer, static (t, e) => t.OnDrag(e));
        }
    }

    private static void BeginDrag(PointerEvent pointer)
    {
        pointer.Dragged = pointer.DragTarget;
        // From here on the release can't become a click, so one press ends as either a click or a
        // drag.
        pointer.CanClick = false;

        // When a drag starts on a parent, such as a list, the pressed child, such as a button, is released.
        if (pointer.Pressed != pointer.Dragged)
        {
            SceneObject? pressed = pointer.Pressed;
            // Cleared before the event goes out, so that Release does not send a second
            // OnPointerUp.
            pointer.Pressed = null;
            EventTargets.Send<IPressTarget, PointerEvent>(pressed, pointer, static (t, e) => t.OnPointerUp(e));
        }

        EventTargets.Send<IDragTarget, PointerEvent>(pointer.Dragged, pointer, static (t, e) => t.OnDragBegin(e));
    }

    private void Release(PointerEvent pointer)
    {
        EventTargets.Send<IPressTarget, PointerEvent>(pointer.Pressed, pointer, static (t, e) => t.OnPointerUp(e));
        // Hit is renewed only after the pointer has passed the tolerance, so a small tremble still
        // clicks. After a longer move, the object now under the pointer must lead to the same
        // click target.
        if (pointer.CanClick && pointer.ClickTarget.IsAlive() && EventTargets.Nearest<IClickTarget>(pointer.Hit) == pointer.ClickTarget)
        {
            EventTargets.Send<IClickTarget, PointerEvent>(pointer.ClickTarget, pointer, static (t, e) => t.OnPointerClick(e));
        }

        EndDrag(pointer);

        // A lifted finger hovers over nothing.
        if (pointer.Pointer != InputEvent.Mouse)
        {
            // With no hit, the hover list becomes empty and what was hovered gets its exit event;
            // this has to happen before the entry is dropped.
            pointer.Hit = null;
            SetHover(pointer);
            m_Hovers.Remove(pointer.Pointer);
        }
    }

    private void Cancel(int number)
    {
        // Copied first, since the loop removes entries from the dictionary it reads.
        foreach (PointerEvent pointer in m_Presses.Values.Where(p => p.Pointer == number).ToArray())
        {
            m_Presses.Remove((number, pointer.Button));
            // Release then sends the pointer up and the end of a drag, but no click.
            pointer.CanClick = false;
            Release(pointer);
        }
    }

    private static void EndDrag(PointerEvent pointer)
    {
        if (pointer.Dragged != null)
        {
            EventTargets.Send<IDragTarget, PointerEvent>(pointer.Dragged, pointer, static (t, e) => t.OnDragEnd(e));
            // Cleared only after the event, so that OnDragEnd can still read what was dragged.
            pointer.Dragged = null;
        }
    }

    private void SetHover(PointerEvent pointer)
    {
        if (!m_Hovers.TryGetValue(pointer.Pointer, out Hover? hover))
        {
            m_Hovers[pointer.Pointer] = hover = new Hover();
        }

        hover.MoveTo(pointer);
    }
}
