/*
 * Keeps three flags, pressed, hovered and selected, which the pointer and selection callbacks set,
 * and turns them with m_Interactable into one tint on the target graphic. Every change ends in
 * ShowState, which picks the colour; ShowNoState takes the tint off when the control is disabled
 * or its transition changes. Pressing also asks the shared selection to select the owner, and
 * FindNext tells which control a direction leads to, by name or by position on the screen.
 */
using System.Numerics;

namespace Engine.Ui;

/// <summary>How a control shows its state by itself.</summary>
public enum Transition : byte
{
    None,
    ColorTint,
}

/// <summary>A control: it takes the pointer and the keyboard, and shows which state it is in.</summary>
[Requires(typeof(UiTransform))]
public class Selectable : Component, IPressTarget, IHoverTarget, ISelectTarget
{
    [Stored("interactable")]
    private bool m_Interactable = true;

    [Stored("transition")]
    private Transition m_Transition = Transition.ColorTint;

    [Stored("colors")]
    private StateColors m_Colors = new();

    [Stored("navigation")]
    private Navigation m_Navigation = new();

    [Stored("targetGraphic")]
    private Graphic? m_TargetGraphic;

    /// <summary>
    /// These may be set at the same time; ShowState decides which one is seen. OnDisable clears
    /// them together.
    /// </summary>
    private bool m_IsPressed;
    private bool m_IsHovered;
    private bool m_IsSelected;

    public bool Interactable
    {
        get => m_Interactable;
        set
        {
            m_Interactable = value;
            ShowState(instant: false);
        }
    }

    public Transition Transition
    {
        get => m_Transition;
        set
        {
            // Has to run under the old transition, since it does nothing unless that is ColorTint.
            // Otherwise the last tint would stay on the graphic.
            ShowNoState();
            m_Transition = value;
            ShowState(instant: true);
        }
    }

    public StateColors Colors => m_Colors;

    public Navigation Navigation => m_Navigation;

    /// <summary>What shows the state; the graphic on the same object when nothing else is set.</summary>
    public Graphic? TargetGraphic
    {
        get => m_TargetGraphic;
        set
        {
            m_TargetGraphic = value;
            ShowState(instant: true);
        }
    }

    public UiTransform UiTransform => (UiTransform)Transform;

    /// <summary>Whether keys and game pads may come here.</summary>
    internal bool TakesKeys =>
        IsActiveAndEnabled && IsInteractable() && m_Navigation.Mode != NavigationMode.None && Loop.Ui.IsOnScreen(UiTransform);

    public bool IsInteractable() => m_Interactable;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (pointer.Button != Input.PointerButton.Primary)
        {
            return;
        }

        // Set before selecting: the deselected object's handler may hide this control, which must reset it.
        m_IsPressed = true;
        // A disabled control still counts as pressed but isn't selected. ShowState puts the
        // disabled colour first, so the press isn't seen.
        if (IsInteractable() && m_Navigation.Mode != NavigationMode.None)
        {
            Loop.Ui.Selection.Select(Owner);
        }

        ShowState(instant: false);
    }

    public virtual void OnPointerUp(PointerEvent pointer)
    {
        if (pointer.Button == Input.PointerButton.Primary)
        {
            m_IsPressed = false;
            ShowState(instant: false);
        }
    }

    public virtual void OnPointerEnter(PointerEvent pointer)
    {
        m_IsHovered = true;
        ShowState(instant: false);
    }

    public virtual void OnPointerExit(PointerEvent pointer)
    {
        m_IsHovered = false;
        ShowState(instant: false);
    }

    public virtual void OnSelect()
    {
        m_IsSelected = true;
        ShowState(instant: false);
    }

    public virtual void OnDeselect()
    {
        m_IsSelected = false;
        ShowState(instant: false);
    }

    /// <summary>The control that a key of this direction leads to.</summary>
    public virtual Selectable? FindNext(NavigationDirection direction)
    {
        if (m_Navigation.Mode != NavigationMode.Automatic)
        {
            Selectable? named = m_Navigation.Mode == NavigationMode.None ? null : m_Navigation.Named(direction);
            // A named control must be active and accept navigation, but unlike in the automatic
            // search it needn't be interactable or on the screen. A missing name gives null.
            return named is { IsActiveAndEnabled: true, Navigation.Mode: not NavigationMode.None } ? named : null;
        }

        Vector2 way = direction switch
        {
            NavigationDirection.Left => -Vector2.UnitX,
            NavigationDirection.Right => Vector2.UnitX,
            NavigationDirection.Up => Vector2.UnitY,
            _ => -Vector2.UnitY,
        };
        Vector2 from = UiTransform.ScreenCenter;
        Selectable? nearest = null;
        float best = float.MaxValue;
        foreach (Selectable other in World.FindAll<Selectable>())
        {
            if (other == this || !other.TakesKeys)
            {
                continue;
            }

            // What lies aside counts as farther away than what lies ahead.
            Vector2 distance = other.UiTransform.ScreenCenter - from;
            // The way is a unit vector, so this is the distance along it, and what remains is the
            // distance aside, counted twice. To the right, a control at (100, 0) costs 100 and one
            // at (60, 30) costs 60 + 2 * 30 = 120, so the first wins although it is farther off.
            float ahead = Vector2.Dot(distance, way);
            float cost = ahead + (2 * (distance - (way * ahead)).Length());
            // Leaves out what lies behind or level with this control. On equal cost the one found
            // first stays.
            if (ahead > 0.5f && cost < best)
            {
                (nearest, best) = (other, cost);
            }
        }

        return nearest;
    }

    protected override void OnCreate()
    {
        // A graphic that was set beforehand is kept.
        if (!m_TargetGraphic.IsAlive())
        {
            m_TargetGraphic = GetComponent<Graphic>();
        }
    }

    protected override void OnEnable()
    {
        // It was chosen while it was hidden.
        if (!m_IsSelected && Loop.Ui.Selection.Selected == Owner)
        {
            OnSelect();
        }

        // Without a fade, which also overrides the one that OnSelect has just started.
        ShowState(instant: true);
    }

    protected override void OnDisable()
    {
        // No exit or release may arrive while the control is hidden, and it would come back
        // looking pressed or hovered.
        m_IsPressed = m_IsHovered = m_IsSelected = false;
        ShowNoState();
        Loop.Ui.Selection.TakeFrom(Owner);
    }

    /// <summary>
    /// Doesn't ask whether the control is active, as ShowState does, because it also has to work
    /// from OnDisable.
    /// </summary>
    private void ShowNoState()
    {
        if (m_Transition == Transition.ColorTint && m_TargetGraphic.IsAlive())
        {
            m_TargetGraphic.FadeTint(Color.White, 0, ignoreTimeScale: true);
        }
    }

    private void ShowState(bool instant)
    {
        if (m_Transition != Transition.ColorTint || !m_TargetGraphic.IsAlive() || !IsActiveAndEnabled)
        {
            return;
        }

        // The first that applies wins: a control that is both selected and hovered shows the
        // selected colour, and pressing it covers both.
        Color color = !m_Interactable ? m_Colors.Disabled
            : m_IsPressed ? m_Colors.Pressed
            : m_IsSelected ? m_Colors.Selected
            : m_IsHovered ? m_Colors.Hovered
            : m_Colors.Normal;
        m_TargetGraphic.FadeTint(color, instant ? 0 : m_Colors.FadeSeconds, ignoreTimeScale: true);
    }
}
