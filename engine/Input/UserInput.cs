using System.Numerics;

namespace Engine.Input;

/// <summary>What the person did since the last frame, as events in their order and as the touches they leave.</summary>
public sealed class UserInput
{
    private readonly List<InputEvent> _reported = [];
    private readonly List<InputEvent> _events = [];
    private readonly List<Touch> _touches = [];
    private readonly HashSet<int> _liftedAtOnce = [];
    private readonly HashSet<Key> _heldKeys = [];
    private int _nextTouchId;
    private readonly Dictionary<int, int> _touchOfPointer = [];

    /// <summary>This frame's events, oldest first.</summary>
    public IReadOnlyList<InputEvent> Events => _events;

    public IReadOnlyList<Touch> Touches => _touches;

    /// <summary>Where the pointer was last seen.</summary>
    public Vector2 PointerPosition { get; private set; }

    public bool IsHeld(Key key) => _heldKeys.Contains(key);

    /// <summary>Adds an event to the next frame.</summary>
    public void Report(in InputEvent input) => _reported.Add(input);

    internal void BeginFrame()
    {
        _events.Clear();
        if (_touches.Count > 0)
        {
            AgeTouches();
        }
        if (_reported.Count == 0)
        {
            return;
        }
        _events.AddRange(_reported);
        _reported.Clear();
        foreach (ref readonly var input in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(_events))
        {
            Apply(input);
        }
    }

    private void AgeTouches()
    {
        _touches.RemoveAll(touch => touch.Phase is TouchPhase.Ended or TouchPhase.Cancelled);
        for (var i = 0; i < _touches.Count; i++)
        {
            var lifted = _liftedAtOnce.Remove(_touches[i].Id);
            _touches[i] = _touches[i] with { Delta = default, Phase = lifted ? TouchPhase.Ended : TouchPhase.Stationary };
        }
    }

    private void Apply(in InputEvent input)
    {
        switch (input.Kind)
        {
            case InputEventKind.KeyDown:
                _heldKeys.Add(input.Key);
                break;
            case InputEventKind.KeyUp:
                _heldKeys.Remove(input.Key);
                break;
            case InputEventKind.PointerDown:
                PointerPosition = input.Position;
                if (input.Button == PointerButton.Primary)
                {
                    _touchOfPointer[input.Pointer] = _nextTouchId;
                    _touches.Add(new Touch(_nextTouchId++, input.Position, default, TouchPhase.Began));
                }
                break;
            case InputEventKind.PointerMove:
                PointerPosition = input.Position;
                Change(input.Pointer, input.Position, TouchPhase.Moved);
                break;
            case InputEventKind.PointerUp when input.Button == PointerButton.Primary:
                PointerPosition = input.Position;
                Change(input.Pointer, input.Position, TouchPhase.Ended);
                _touchOfPointer.Remove(input.Pointer);
                break;
            case InputEventKind.PointerCancel:
                Change(input.Pointer, null, TouchPhase.Cancelled);
                _touchOfPointer.Remove(input.Pointer);
                break;
        }
    }

    private void Change(int pointer, Vector2? position, TouchPhase phase)
    {
        if (!_touchOfPointer.TryGetValue(pointer, out var id))
        {
            return;
        }
        var index = _touches.FindIndex(touch => touch.Id == id);
        var touch = _touches[index];
        var place = position ?? touch.Position;
        var delta = touch.Delta + place - touch.Position;
        if (touch.Phase == TouchPhase.Began)
        {
            // Whoever looks only once a frame must still see the touch begin; its end waits for the next frame.
            if (phase != TouchPhase.Moved)
            {
                _liftedAtOnce.Add(id);
            }
            phase = TouchPhase.Began;
        }
        _touches[index] = touch with { Position = place, Delta = delta, Phase = phase };
    }
}
