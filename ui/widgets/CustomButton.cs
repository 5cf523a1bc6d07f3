/*
 * Adds three things to the engine's button: a scale effect, events around each step of a click,
 * and a long press that can fire once or repeatedly. A pointer press arms the long press by
 * setting a deadline, and OnFrame then polls the clock against it. Release, exit, disabling or
 * switching the feature off all end in StopLongPress, which disarms it and raises the stop event
 * if the press had become long. The flag that suppresses the click outlives this and is cleared
 * only by the next press.
 */
using Engine;
using Engine.Ui;

namespace CustomUi;

/// <summary>A button that shrinks when pressed, tells each step of a click, and can be held for a long press.</summary>
public class CustomButton : Button
{
    [Stored]
    private ClickScaleTransition? m_ScaleTransition = new();

    /// <summary>
    /// The events are created when their property is first read. The code here raises them through
    /// ?., so one that nobody has asked for stays null and costs nothing.
    /// </summary>
    private ClickEvent? m_OnClickBefore;
    private ClickEvent? m_OnClickAfter;
    private ClickEvent? m_OnPointerDown;
    private ClickEvent? m_OnPointerUp;

    [Stored]
    private bool m_EnableLongPress;

#pragma warning disable CS0414 // Scenes store it; nothing here depends on it.
    [Stored]
    private bool m_UseEffect = true;
#pragma warning restore CS0414

    [Stored]
    private LongPressMode m_LongPressMode = LongPressMode.Single;

    [Stored]
    private float m_LongPressActiveTime = 0.3f;

    [Stored]
    private float m_MultipleTriggerIntervalMin = 0.1f;

    [Stored]
    private float m_MultipleTriggerIntervalMax = 0.3f;

    /// <summary>
    /// The property clamps to 1 to 100, but a value stored in a scene doesn't pass through it, so
    /// NextInterval clamps its result too.
    /// </summary>
    [Stored]
    private float m_MultipleAccelerate = 30;

    [Stored]
    private float m_MultipleTriggerConstantInterval = 0.3f;

    private EngineEvent? m_LongPressStart;
    private EngineEvent? m_LongPressStop;
    private LongPressHoldOn? m_LongPressHold;
    private LongPressTrigger? m_LongPressTrigger;
    /// <summary>
    /// StopLongPress leaves this set on purpose of order: the click is judged after the release has
    /// already ended the long press.
    /// </summary>
    private bool m_bIsIgnoreClick;
    private bool m_IsLongPressed;
    /// <summary>
    /// Firings so far in this long press; also the number that the next one passes to its
    /// listeners.
    /// </summary>
    private int m_LongPressTriggerCount;
    /// <summary>
    /// The moment at which the press becomes long, not the one at which it began; 0 means that
    /// nothing is armed. A press at 10 s with an active time of 0.3 gives 10.3.
    /// </summary>
    private float m_LongPressStartTime;
    private float m_TriggerInterval;

    public enum LongPressMode : byte
    {
        Single = 0,
        MultipleAccelerate = 1,
        MultipleConstant = 2,
    }

    /// <summary>Raised also when the button doesn't react to the click.</summary>
    public ClickEvent onClickBefore => m_OnClickBefore ??= new();

    public ClickEvent onClickAfter => m_OnClickAfter ??= new();

    public ClickEvent onPointerDown => m_OnPointerDown ??= new();

    public ClickEvent onPointerUp => m_OnPointerUp ??= new();

    public EngineEvent longPressStart => m_LongPressStart ??= new();

    public EngineEvent longPressStop => m_LongPressStop ??= new();

    /// <summary>Raised every frame of a long press.</summary>
    public LongPressHoldOn longPressHold => m_LongPressHold ??= new();

    public LongPressTrigger longPressTrigger => m_LongPressTrigger ??= new();

    public bool enableLongPress
    {
        get => m_EnableLongPress;
        set
        {
            if (m_EnableLongPress == value)
            {
                return;
            }

            // Switching off in mid-press ends a long press and raises its stop event. Switching on
            // in mid-press has no effect until the next press, since only that sets a deadline.
            m_EnableLongPress = value;
            if (!value)
            {
                StopLongPress();
            }
        }
    }

    public LongPressMode longPressMode { get => m_LongPressMode; set => m_LongPressMode = value; }

    /// <summary>Seconds that a press must be held to become a long one.</summary>
    public float longPressActiveTime { get => m_LongPressActiveTime; set => m_LongPressActiveTime = value; }

    public float multipleTriggerIntervalMin { get => m_MultipleTriggerIntervalMin; set => m_MultipleTriggerIntervalMin = value; }

    public float multipleTriggerIntervalMax { get => m_MultipleTriggerIntervalMax; set => m_MultipleTriggerIntervalMax = value; }

    /// <summary>Percent of the way from the longest to the shortest interval that each firing gains: 1 to 100.</summary>
    public float multipleAccelerate { get => m_MultipleAccelerate; set => m_MultipleAccelerate = Math.Clamp(value, 1, 100); }

    public float multipleTriggerConstantInterval
    {
        get => m_MultipleTriggerConstantInterval;
        set => m_MultipleTriggerConstantInterval = value;
    }

    // A button that a listener has just hidden gets no further event that would bring its size back.
    private ClickScaleTransition? ShownScaleTransition => IsActiveAndEnabled ? m_ScaleTransition : null;

    public void ClearLongPressEvents()
    {
        m_LongPressStart?.RemoveAllListeners();
        m_LongPressStop?.RemoveAllListeners();
        m_LongPressTrigger?.RemoveAllListeners();
        m_LongPressHold?.RemoveAllListeners();
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        // Listeners run before arming, so one that hides or disables the button here keeps the
        // long press from being armed.
        m_OnPointerDown?.Invoke();
        ArmLongPress();
        ShownScaleTransition?.PlayDownScaleAnim();
    }

    public override void OnPointerUp(PointerEvent pointer)
    {
        base.OnPointerUp(pointer);
        m_OnPointerUp?.Invoke();
        StopLongPress();
        ShownScaleTransition?.PlayUpScaleAnim();
    }

    public override void OnPointerClick(PointerEvent pointer)
    {
        // The release of a long press isn't a click.
        if (m_bIsIgnoreClick)
        {
            return;
        }

        m_OnClickBefore?.Invoke();
        base.OnPointerClick(pointer);
        m_OnClickAfter?.Invoke();
    }

    public override void OnPointerExit(PointerEvent pointer)
    {
        base.OnPointerExit(pointer);
        // Leaving the button disarms it for good: coming back with the pointer still down doesn't
        // resume, only a new press does.
        StopLongPress();
        ShownScaleTransition?.PlayUpScaleAnim();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        CloseTransitionAndNavigation();
        // The scale at creation becomes the resting size that all later animations are measured
        // from.
        m_ScaleTransition?.SetTarget(Transform);
    }

    protected override void OnFrame()
    {
        if (m_EnableLongPress)
        {
            UpdateLongPress(Time.Now);
        }
    }

    protected override void OnDisable()
    {
        // Sets the size back at once, before the stop event, so that its listeners already find
        // the button at rest.
        m_ScaleTransition?.ResetDefaultScale();
        StopLongPress();
        base.OnDisable();
    }

    protected override void OnDestroy()
    {
        ClearLongPressEvents();
        m_OnClickBefore?.RemoveAllListeners();
        m_OnClickAfter?.RemoveAllListeners();
        m_OnPointerDown?.RemoveAllListeners();
        m_OnPointerUp?.RemoveAllListeners();
        base.OnDestroy();
    }

    private void CloseTransitionAndNavigation()
    {
        // Turns off the base button's own navigation and visual transition, which leaves the scale
        // effect as the press feedback set up here.
        Navigation.Mode = NavigationMode.None;
        Transition = Transition.None;
    }

    private void ArmLongPress()
    {
        m_LongPressStartTime = m_EnableLongPress && IsActiveAndEnabled && IsInteractable() ? Time.Now + m_LongPressActiveTime : 0;
        m_bIsIgnoreClick = false;
        m_IsLongPressed = false;
    }

    private void StopLongPress()
    {
        m_LongPressTriggerCount = 0;
        m_LongPressStartTime = 0;
        if (m_IsLongPressed)
        {
            // Cleared before the event: a listener that hides the button leads back here through
            // OnDisable, and would otherwise raise the stop event a second time.
            m_IsLongPressed = false;
            m_LongPressStop?.Invoke();
        }
    }

    private void UpdateLongPress(float now)
    {
        if (m_LongPressStartTime <= 0)
        {
            return;
        }

        if (!m_IsLongPressed)
        {
            if (now > m_LongPressStartTime)
            {
                // The state is set before the event, so that a listener that ends the press at
                // once still gets the matching stop event. Hold and trigger wait for a later
                // frame.
                m_bIsIgnoreClick = true;
                m_IsLongPressed = true;
                m_LongPressTriggerCount = 0;
                m_LongPressStart?.Invoke();
            }

            return;
        }

        m_LongPressHold?.Invoke(now - m_LongPressStartTime);
        if (m_LongPressMode == LongPressMode.Single)
        {
            // The count goes from 0 to 1 with the first firing, which limits this mode to one per
            // press, while the hold event goes on.
            if (m_LongPressTriggerCount == 0 && now > m_LongPressStartTime)
            {
                m_LongPressTrigger?.Invoke(0);
                m_LongPressTriggerCount = 1;
            }

            return;
        }

        // A negative interval from the settings counts as 0, which fires on every frame.
        m_TriggerInterval = Math.Max(0, NextInterval());

        // Every deadline counts from the start, so a shorter interval catches up at once.
        if (now > m_LongPressStartTime + (m_TriggerInterval * m_LongPressTriggerCount))
        {
            // The number is passed before it is raised, so the first firing gets 0. With a
            // constant 0.3 the deadlines lie 0, 0.3 and 0.6 s after the start. A frame fires at
            // most once, so after a long frame the missed firings follow one per frame.
            m_LongPressTrigger?.Invoke(m_LongPressTriggerCount);
            m_LongPressTriggerCount++;
        }
    }

    private float NextInterval()
    {
        switch (m_LongPressMode)
        {
            case LongPressMode.MultipleAccelerate:
                // The first two firings gain nothing, as count - 1 is at most 0. With 30 percent
                // and intervals from 0.3 down to 0.1, count 2 gains 0.3 and gives 0.24, count 3
                // gives 0.18, and from count 5 on the gain is capped at 1 and the interval stays
                // 0.1.
                float gained = Math.Clamp(m_MultipleAccelerate * (m_LongPressTriggerCount - 1) * 0.01f, 0, 1);
                return m_MultipleTriggerIntervalMax + ((m_MultipleTriggerIntervalMin - m_MultipleTriggerIntervalMax) * gained);
            case LongPressMode.MultipleConstant:
                return m_MultipleTriggerConstantInterval;
            default:
                // Single has returned before this is asked, so only a mode without a case gets
                // here; it keeps the last interval.
                return m_TriggerInterval;
        }
    }

    /// <summary>Gets the number of the firing, from 0.</summary>
    public class LongPressTrigger : EngineEvent<int>;

    /// <summary>Gets the seconds since the long press began.</summary>
    public class LongPressHoldOn : EngineEvent<float>;
}
