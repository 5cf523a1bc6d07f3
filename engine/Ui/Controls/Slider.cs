/*
 * Maps a number within a range to the 0 to 1 position that the base class drags, steps by key and
 * draws. Input sets Position, which sets Value and so runs SetValue: it rounds, clamps, stores,
 * places the handle and fill, and then tells listeners. A change of limit or rounding sends the
 * held value down the same path, so it can raise the change event too.
 */
using System.Numerics;

namespace Engine.Ui;

/// <summary>Chooses a number by dragging.</summary>
public class Slider : SlidingControl
{
    [Stored("fillRect")]
    private UiTransform? m_FillRect;

    [Stored("minValue")]
    private float m_MinValue;

    [Stored("maxValue")]
    private float m_MaxValue = 1;

    [Stored("wholeNumbers")]
    private bool m_WholeNumbers;

    [Stored("value")]
    private float m_Value;

    [Stored("onValueChanged")]
    private ChangeEvent m_OnValueChanged = new();

    /// <summary>What is stretched from the start of the track to the handle.</summary>
    public UiTransform? FillRect
    {
        get => m_FillRect;
        set
        {
            m_FillRect = value;
            Place();
        }
    }

    public float MinValue
    {
        get => m_MinValue;
        set
        {
            m_MinValue = value;
            Value = m_Value;
            // SetValue returns early when the number stays the same, but its place within the new
            // range has still moved.
            Place();
        }
    }

    public float MaxValue
    {
        get => m_MaxValue;
        set
        {
            m_MaxValue = value;
            Value = m_Value;
            Place();
        }
    }

    public bool WholeNumbers
    {
        get => m_WholeNumbers;
        set
        {
            m_WholeNumbers = value;
            Value = m_Value;
        }
    }

    public float Value { get => m_Value; set => SetValue(value, notify: true); }

    public ChangeEvent OnValueChanged => m_OnValueChanged;

    protected override float Position
    {
        // With a range of 0 to 10, a value of 2.5 stands at 0.25. An empty or inverted range gives
        // 0 rather than a division by zero.
        get => m_MaxValue > m_MinValue ? Math.Clamp((m_Value - m_MinValue) / (m_MaxValue - m_MinValue), 0, 1) : 0;
        set => Value = m_MinValue + ((m_MaxValue - m_MinValue) * value);
    }

    /// <summary>
    /// One whole unit as a fraction of the range: 0 to 5 gives 0.2. A smaller step could be rounded
    /// back to the old value.
    /// </summary>
    protected override float KeyStep => m_WholeNumbers && m_MaxValue > m_MinValue ? 1 / (m_MaxValue - m_MinValue) : base.KeyStep;

    public void SetValue(float value, bool notify)
    {
        value = m_WholeNumbers ? MathF.Round(value) : value;
        // Clamping comes after rounding, so a fractional limit wins: with a minimum of 0.5, 0.4
        // rounds to 0 and ends as 0.5. If the limits are inverted, the minimum wins.
        value = Math.Max(m_MinValue, Math.Min(m_MaxValue, value));
        if (value == m_Value)
        {
            return;
        }

        m_Value = value;
        Place();
        if (notify)
        {
            m_OnValueChanged.Invoke(value);
        }
    }

    protected override void Place()
    {
        base.Place();
        if (m_FillRect.IsAlive())
        {
            // A reversed fill grows from the far end: position 0.25 covers 0.75 to 1.
            m_FillRect.AnchorMin = Vector2.Zero.With(Axis, Direction.IsReversed() ? 1 - Position : 0);
            m_FillRect.AnchorMax = Vector2.One.With(Axis, Direction.IsReversed() ? 1 : Position);
        }
    }

    /// <summary>Gets the new value.</summary>
    public class ChangeEvent : EngineEvent<float>;
}
