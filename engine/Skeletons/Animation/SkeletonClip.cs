namespace Engine.Skeletons;

/// <summary>One animation of a skeleton.</summary>
public sealed class SkeletonClip
{
    private readonly Timeline[] m_Timelines;
    private readonly ClipEvent[] m_Events;

    internal SkeletonClip(string name, float duration, Timeline[] timelines, ClipEvent[] events)
    {
        Name = name;
        Duration = duration;
        m_Timelines = timelines;
        m_Events = events;
    }

    public string Name { get; }

    /// <summary>In seconds; 0 for a still pose.</summary>
    public float Duration { get; }

    /// <summary>In the order of their times.</summary>
    public ReadOnlySpan<ClipEvent> Events => m_Events;

    internal void Apply(SkeletonPose skeleton, float time)
    {
        foreach (Timeline timeline in m_Timelines)
        {
            timeline(skeleton, time);
        }
    }
}

/// <summary>Changes one value of a skeleton in its setup pose to what it is at a time.</summary>
internal delegate void Timeline(SkeletonPose skeleton, float time);
