using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine.Input;

/// <summary>What the person did since the last frame, as events in their order and as the touches they leave.</summary>
public sealed class UserInput
{
    private readonly List<InputEvent> m_Reported = [];
    private readonly List<InputEvent> m_Events = [];
    private readonly List<Touch> m_Touches = [];
    private readonly HashSet<int> m_LiftedAtOnce = [];
    private readonly HashSet<Key> m_HeldKeys = [];
    private int m_NextTouchId;
    private readonly Dictionary<int, int> m_TouchOfPointer = [];

    /// <summary>This frame's events, oldest first.</summary>
    public IReadOnlyList<InputEvent> Events => m_Events;

    public IReadOnlyList<Touch> Touches => m_Touches;

    /// <summary>
    /// The caret's rectangle in pixels while a control takes text, else null. The window switches the system's
    /// text input and places the input method's window by it.
    /// </summary>
    public Rect? TextCaret { get; set; }

    public bool IsHeld(Key key) => m_HeldKeys.Contains(key);

    /// <summary>Adds an event to the next frame.</summary>
    public void Report(in InputEvent input) => m_Reported.Add(input);

    internal void BeginFrame()
    {
        m_Events.Clear();
        if (m_Touches.Count > 0)
        {
            AgeTouches();
        }

        if (m_Reported.Count == 0)
        {
            return;
        }

        m_Events.AddRange(m_Reported);
        m_Reported.Clear();
        foreach (ref readonly InputEvent input in CollectionsMarshal.AsSpan(m_Events))
        {
            Apply(input);
        }
    }

    private void AgeTouches()
    {
        m_Touches.RemoveAll(touch => touch.Phase is TouchPhase.Ended or TouchPhase.Cancelled);
        for (int i = 0; i < m_Touches.Count; i++)
        {
            bool lifted = m_LiftedAtOnce.Remove(m_Touches[i].Id);
            m_Touches[i] = m_Touches[i] with { Delta = default, Phase = lifted ? TouchPhase.Ended : TouchPhase.Stationary };
        }
    }

    private void Apply(in InputEvent input)
    {
        switch (input.Kind)
        {
            case InputEventKind.KeyDown:
                m_HeldKeys.Add(input.Key);
                break;
            case InputEventKind.KeyUp:
                m_HeldKeys.Remove(input.Key);
                break;
            case InputEventKind.PointerDown:
                if (input.Button == PointerButton.Primary)
                {
                    m_TouchOfPointer[input.Pointer] = m_NextTouchId;
                    m_Touches.Add(new Touch(m_NextTouchId++, input.Position, default, TouchPhase.Began));
                }

                break;
            case InputEventKind.PointerMove:
                Change(input.Pointer, input.Position, TouchPhase.Moved);
                break;
            case InputEventKind.PointerUp when input.Button == PointerButton.Primary:
                Change(input.Pointer, input.Position, TouchPhase.Ended);
                m_TouchOfPointer.Remove(input.Pointer);
                break;
            case InputEventKind.PointerCancel:
                Change(input.Pointer, null, TouchPhase.Cancelled);
                m_TouchOfPointer.Remove(input.Pointer);
                break;
        }
    }

    private void Change(int pointer, Vector2? position, TouchPhase phase)
    {
        if (!m_TouchOfPointer.TryGetValue(pointer, out int id))
        {
            return;
        }

        // No search with a closure: this runs for every movement.
        int index = 0;
        while (m_Touches[index].Id != id)
        {
            index++;
        }

        Touch touch = m_Touches[index];
        Vector2 place = position ?? touch.Position;
        Vector2 delta = touch.Delta + place - touch.Position;
        if (touch.Phase == TouchPhase.Began)
        {
            // Code that polls once a frame must still see the touch begin, so its end is put off to the next frame.
            if (phase != TouchPhase.Moved)
            {
                m_LiftedAtOnce.Add(id);
            }

            phase = TouchPhase.Began;
        }

        m_Touches[index] = touch with { Position = place, Delta = delta, Phase = phase };
    }
}
