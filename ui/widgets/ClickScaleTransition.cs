/*
 * Animates a transform between a pressed and a released size, both measured from the scale that
 * SetTarget has captured. SetTarget must therefore come first; without a live target, outside play
 * or with scaling switched off, the other calls do nothing. At most one tween is kept, and it is
 * brought to its end before the next one starts.
 */
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine;

namespace CustomUi;

/// <summary>Shrinks a control while it is pressed.</summary>
[Storable]
public class ClickScaleTransition
{
    [Stored]
    private bool m_EnableScale = true;

    /// <summary>
    /// A factor on the captured scale, not a scale of its own: 0.95 on a captured 2 gives 1.9.
    /// </summary>
    [Stored]
    private float m_DownScale = 0.95f;

    [Stored]
    private float m_DownTime = 0.1f;

    [Stored]
    private float m_UpScale = 1;

    [Stored]
    private float m_UpTime = 0.2f;

    private Tween? m_ScaleAnim;
    private Transform? m_TargetTrs;
    private Vector3 m_DefaultScale;

    /// <summary>Its scale now is the one that it goes back to.</summary>
    public void SetTarget(Transform target)
    {
        ArgumentNullException.ThrowIfNull(target);
        if (AppFacts.IsPlaying)
        {
            m_TargetTrs = target;
            m_DefaultScale = target.LocalScale;
        }
    }

    public void PlayDownScaleAnim() => Play(m_DownScale, m_DownTime, Ease.Linear);

    public void PlayUpScaleAnim() => Play(m_UpScale, m_UpTime, Ease.OutBack);

    public void ResetDefaultScale()
    {
        if (CanScale(out Transform? target))
        {
            // The tween must end before the scale is set, because completing it moves the target
            // to the tween's end value, which differs from the default after a press.
            m_ScaleAnim?.Kill(complete: true);
            m_ScaleAnim = null;
            target.LocalScale = m_DefaultScale;
        }
    }

    private void Play(float scale, float seconds, Ease ease)
    {
        if (CanScale(out Transform? target))
        {
            // A press that follows a release at once starts from where that would have ended.
            m_ScaleAnim?.Kill(complete: true);
            m_ScaleAnim = target.Loop.Tweens.Scale(target, m_DefaultScale * scale, seconds, ease);
        }
    }

    private bool CanScale([NotNullWhen(true)] out Transform? target)
    {
        target = m_TargetTrs;
        return AppFacts.IsPlaying && m_EnableScale && target.IsAlive();
    }
}
