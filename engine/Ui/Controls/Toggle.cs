/*
 * Keeps an on/off state that clicks, submits and scripts change through SetIsOn. That method asks
 * the group for leave to switch off, stores the state, has the group switch the others off, fades
 * the check mark and then tells listeners. The toggle belongs to its group's list only while
 * enabled: OnEnable joins and OnDisable leaves.
 */
using Engine.Input;

namespace Engine.Ui;

public enum ToggleTransition : byte
{
    None,
    Fade,
}

/// <summary>A control that is on or off.</summary>
public class Toggle : Selectable, IClickTarget, ISubmitTarget
{
    private const float FadeSeconds = 0.1f;

    [Stored("isOn")]
    private bool m_IsOn;

    [Stored("toggleTransition")]
    private ToggleTransition m_ToggleTransition = ToggleTransition.Fade;

    [Stored("graphic")]
    private Graphic? m_Graphic;

    [Stored("group")]
    private ToggleGroup? m_Group;

    [Stored("onValueChanged")]
    private ChangeEvent m_OnValueChanged = new();

    public bool IsOn { get => m_IsOn; set => SetIsOn(value, notify: true); }

    public ToggleTransition ToggleTransition { get => m_ToggleTransition; set => m_ToggleTransition = value; }

    /// <summary>The check mark: seen while the toggle is on.</summary>
    public Graphic? Graphic
    {
        get => m_Graphic;
        set
        {
            m_Graphic = value;
            PlayEffect(instant: true);
        }
    }

    /// <summary>At most one toggle of a group is on.</summary>
    public ToggleGroup? Group
    {
        get => m_Group;
        set
        {
            m_Group?.Remove(this);
            m_Group = value;
            // A toggle that is not active joins later, in OnEnable. Joining while on switches the
            // group's other toggles off.
            if (IsActiveAndEnabled)
            {
                m_Group?.Add(this);
            }
        }
    }

    public ChangeEvent OnValueChanged => m_OnValueChanged;

    /// <summary>Whether the check mark follows the state.</summary>
    protected virtual bool enableGraphic => true;

    public void SetIsOn(bool value, bool notify)
    {
        // A refused or repeated change ends here, with no fade and no event.
        if (m_IsOn == value || (!value && m_Group.IsAlive() && !m_Group.MaySwitchOff(this)))
        {
            return;
        }

        // Must be stored before the others are switched off: MaySwitchOff lets the old toggle go
        // only because it finds this one on. With A on and B clicked, B is set, A goes off and
        // tells its listeners, and then B tells its own.
        m_IsOn = value;
        if (value && m_Group.IsAlive() && IsActiveAndEnabled)
        {
            m_Group.SwitchOthersOff(this, notify);
        }

        PlayEffect(instant: m_ToggleTransition == ToggleTransition.None);
        if (notify)
        {
            m_OnValueChanged.Invoke(value);
        }
    }

    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.Button == PointerButton.Primary)
        {
            Switch();
        }
    }

    public virtual void OnSubmit() => Switch();

    /// <summary>Shows the state: when the toggle appears, and at every change before its listeners hear of it.</summary>
    protected virtual void PlayEffect(bool instant)
    {
        if (m_Graphic.IsAlive() && enableGraphic)
        {
            m_Graphic.FadeAlpha(m_IsOn ? 1 : 0, instant ? 0 : FadeSeconds, ignoreTimeScale: true);
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // Joining can switch other toggles off and raise their events, before this one shows its
        // own state.
        if (m_Group.IsAlive())
        {
            m_Group.Add(this);
        }

        PlayEffect(instant: true);
    }

    protected override void OnStart() => PlayEffect(instant: true);

    protected override void OnDisable()
    {
        // Once out of the list, a hidden toggle no longer counts as the one that is on, and the
        // group does not stop it from being switched off.
        if (m_Group.IsAlive())
        {
            m_Group.Remove(this);
        }

        base.OnDisable();
    }

    private void Switch()
    {
        // Guards only what a person does; scripts that set IsOn are not held back by a disabled
        // control.
        if (IsActiveAndEnabled && IsInteractable())
        {
            IsOn = !IsOn;
        }
    }

    /// <summary>Gets the new state.</summary>
    public class ChangeEvent : EngineEvent<bool>;
}
