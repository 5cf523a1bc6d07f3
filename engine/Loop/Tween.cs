/*
 * Turns frame time into calls of an apply callback. Tweens.Run calls Advance once a frame, which
 * adds the delta to the elapsed time and applies the eased fraction until the duration is reached.
 * Kill or a destroyed target can end it sooner, and Tweens.Run then drops the inactive tween from
 * its list.
 */
namespace Engine;

/// <summary>Animates a value over time.</summary>
public sealed class Tween
{
    private readonly Action<float> m_Apply;
    private readonly float m_Seconds;
    private readonly Ease m_Ease;
    private readonly bool m_IgnoreTimeScale;
    private readonly EngineObject? m_Target;
    private float m_Elapsed;

    internal Tween(EngineObject? target, float seconds, Ease ease, bool ignoreTimeScale, Action<float> apply)
    {
        m_Target = target;
        m_Seconds = seconds;
        m_Ease = ease;
        m_IgnoreTimeScale = ignoreTimeScale;
        m_Apply = apply;
    }

    /// <summary>Raised when the value has arrived, not when the tween is killed on the way.</summary>
    public event Action? Completed;

    public bool IsActive { get; private set; } = true;

    /// <summary>Ends the tween where it is, or at its end value.</summary>
    public void Kill(bool complete = false)
    {
        if (!IsActive)
        {
            return;
        }

        IsActive = false;
        if (complete && m_Target is not { IsDestroyed: true })
        {
            Finish();
        }
    }

    internal void Advance(FrameTime time)
    {
        if (!IsActive)
        {
            return;
        }

        if (m_Target is { IsDestroyed: true })
        {
            IsActive = false;
            return;
        }

        m_Elapsed += m_IgnoreTimeScale ? time.UnscaledDelta : time.Delta;
        if (m_Elapsed >= m_Seconds)
        {
            // Cleared before Finish, so that a Completed handler calling Kill(true) returns at
            // once instead of finishing again.
            IsActive = false;
            Finish();
        }
        else
        {
            m_Apply(m_Ease.At(m_Elapsed / m_Seconds));
        }
    }

    private void Finish()
    {
        // Exactly 1, bypassing the curve: the callbacks from Tweens test for it to set the end
        // value without rounding.
        m_Apply(1);
        Completed?.Invoke();
    }
}
