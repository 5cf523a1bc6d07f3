using System.Numerics;

namespace Engine;

/// <summary>Moves values over time, once a frame.</summary>
public sealed class Tweens
{
    private readonly List<Tween> m_Running = [];

    public Tween Scale(Transform target, Vector3 to, float seconds, Ease ease)
    {
        Vector3 from = target.LocalScale;
        return Start(target, seconds, ease, ignoreTimeScale: false, t => target.LocalScale = t == 1 ? to : from + ((to - from) * t));
    }

    /// <summary>Ends by itself when the object that it serves is destroyed.</summary>
    public Tween Float(
        float from, float to, float seconds, Action<float> set,
        Ease ease = Ease.Linear, bool ignoreTimeScale = false, EngineObject? target = null) =>
        Start(target, seconds, ease, ignoreTimeScale, t => set(t == 1 ? to : from + ((to - from) * t)));

    internal void Run(FrameTime time)
    {
        // A tween that starts while others move has its first step in the next frame.
        int count = m_Running.Count;
        for (int i = 0; i < count; i++)
        {
            LifeCycle.Guard((Tween: m_Running[i], time), static s => s.Tween.Advance(s.time));
        }

        m_Running.RemoveAll(static t => !t.IsActive);
    }

    private Tween Start(EngineObject? target, float seconds, Ease ease, bool ignoreTimeScale, Action<float> apply)
    {
        var tween = new Tween(target, seconds, ease, ignoreTimeScale, apply);
        m_Running.Add(tween);
        return tween;
    }
}
