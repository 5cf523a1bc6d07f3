using Engine.Input;

namespace Engine.Ui;

/// <summary>Which object has the keyboard, and how keys and a game pad move it on.</summary>
public sealed class Selection
{
    private readonly UserInput m_Input;
    private readonly World m_World;
    private SceneObject? m_Selected;

    internal Selection(GameLoop loop) => (m_Input, m_World) = (loop.Input, loop.World);

    public SceneObject? Selected => m_Selected.IsAlive() && m_Selected.ActiveInHierarchy ? m_Selected : null;

    public void Select(SceneObject? target)
    {
        if (m_Selected == target)
        {
            return;
        }

        SceneObject? before = m_Selected;
        m_Selected = target;
        EventTargets.Send<ISelectTarget, object?>(before, null, static (t, _) => t.OnDeselect());

        // A deselect handler may have selected something else.
        if (m_Selected == target)
        {
            EventTargets.Send<ISelectTarget, object?>(target, null, static (t, _) => t.OnSelect());
        }
    }

    /// <summary>Takes the keyboard from an object that has it, though it may be hidden by now.</summary>
    internal void TakeFrom(SceneObject owner)
    {
        if (m_Selected == owner)
        {
            Select(null);
        }
    }

    internal void Run()
    {
        for (int i = 0; i < m_Input.Events.Count; i++)
        {
            InputEvent input = m_Input.Events[i];
            SceneObject? selected = Selected;
            bool isForKeyboard = input.Kind is InputEventKind.KeyDown or InputEventKind.Text or InputEventKind.Composition;
            if (isForKeyboard && (selected == null || !TakeKey(selected, input)) && input.Kind == InputEventKind.KeyDown)
            {
                Navigate(selected, input);
            }
        }
    }

    private static bool TakeKey(SceneObject selected, InputEvent input)
    {
        // A key handler may add or remove components.
        for (int i = 0; i < selected.Components.Count; i++)
        {
            if (selected.Components[i] is IKeyTarget target && selected.Components[i].IsActiveAndEnabled && target.OnKey(input))
            {
                return true;
            }
        }

        return false;
    }

    private void Navigate(SceneObject? selected, in InputEvent input)
    {
        if (input.Key is Key.Enter or Key.Space or Key.PadConfirm)
        {
            if (!input.IsRepeat)
            {
                EventTargets.Send<ISubmitTarget, object?>(selected, null, static (t, _) => t.OnSubmit());
            }

            return;
        }

        bool isBack = (input.Modifiers & KeyModifiers.Shift) != 0;
        NavigationDirection? direction = input.Key switch
        {
            Key.Tab => isBack ? NavigationDirection.Up : NavigationDirection.Down,
            Key.Left => NavigationDirection.Left,
            Key.Right => NavigationDirection.Right,
            Key.Up => NavigationDirection.Up,
            Key.Down => NavigationDirection.Down,
            _ => null,
        };
        if (direction is { } way && (selected == null ? FindStart() : selected.GetComponent<Selectable>()?.FindNext(way)) is { } next)
        {
            Select(next.Owner);
        }
    }

    /// <summary>The control that a key selects while nothing is selected, as after a click beside all controls: the topmost.</summary>
    private Selectable? FindStart() =>
        m_World.FindAll<Selectable>().Where(control => control.TakesKeys).MaxBy(control => control.UiTransform.ScreenCenter.Y);
}
