namespace Engine.Ui;

/// <summary>Shows which part of something larger is seen, and moves it.</summary>
public class Scrollbar : SlidingControl
{
    [Stored("value")]
    private float m_Value;

    [Stored("size")]
    private float m_Size = 0.2f;

    [Stored("onValueChanged")]
    private ChangeEvent m_OnValueChanged = new();

    /// <summary>From 0 at the start of the track to 1 at its end.</summary>
    public float Value { get => m_Value; set => Set(value, m_Size, notify: true); }

    /// <summary>The part of the whole that is seen, from 0 to 1.</summary>
    public float Size { get => m_Size; set => Set(m_Value, value, notify: false); }

    public ChangeEvent OnValueChanged => m_OnValueChanged;

    protected override float Position { get => m_Value; set => Value = value; }

    protected override float HandleShare => m_Size;

    /// <summary>Less than what is seen at once, or keys would skip parts of something long.</summary>
    protected override float KeyStep => m_Size > 0 ? Math.Min(base.KeyStep, m_Size * 0.8f) : base.KeyStep;

    private protected override bool KeysLeaveAtEnds => true;

    public void Set(float value, float size, bool notify)
    {
        value = Math.Clamp(value, 0, 1);
        size = Math.Clamp(size, 0, 1);
        bool moves = value != m_Value;
        if (!moves && size == m_Size)
        {
            return;
        }

        m_Value = value;
        m_Size = size;
        Place();
        if (notify && moves)
        {
            m_OnValueChanged.Invoke(value);
        }
    }

    /// <summary>Gets the new place.</summary>
    public class ChangeEvent : EngineEvent<float>;
}
