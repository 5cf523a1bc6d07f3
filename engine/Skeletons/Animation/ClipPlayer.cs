namespace Engine.Skeletons;

/// <summary>The time of the animation that plays, and which of its events have come.</summary>
internal sealed class ClipPlayer(SkeletonClip clip, bool loops)
{
    private int m_NextEvent;
    private bool m_HasWrapped;

    public SkeletonClip Clip => clip;

    public float Time { get; private set; }

    public void Advance(float seconds)
    {
        Time += Math.Max(0, seconds);
        m_HasWrapped = loops && clip.Duration > 0 && Time >= clip.Duration;
        Time = m_HasWrapped ? Time % clip.Duration : Math.Min(Time, clip.Duration);
    }

    /// <summary>The next event that has come: after a wrap, those up to the end and then those from the start.</summary>
    public ClipEvent? TakeEvent()
    {
        if (m_HasWrapped && m_NextEvent == clip.Events.Length)
        {
            (m_HasWrapped, m_NextEvent) = (false, 0);
        }

        bool hasCome = m_NextEvent < clip.Events.Length && (m_HasWrapped || clip.Events[m_NextEvent].Time <= Time);
        return hasCome ? clip.Events[m_NextEvent++] : null;
    }
}
