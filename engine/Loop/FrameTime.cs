namespace Engine;

/// <summary>The game's clock in seconds. It stands still within a frame.</summary>
public sealed class FrameTime
{
    private double m_Now;
    private double m_UnscaledNow;

    public float Now => (float)m_Now;

    public float UnscaledNow => (float)m_UnscaledNow;

    /// <summary>Game time since the frame before.</summary>
    public float Delta { get; private set; }

    public float UnscaledDelta { get; private set; }

    /// <summary>The delta smoothed over several frames, for movement that would otherwise jitter.</summary>
    public float SmoothDelta { get; private set; }

    public float Scale { get; set; } = 1;

    public long FrameCount { get; private set; }

    internal void Advance(float seconds)
    {
        FrameCount++;
        UnscaledDelta = seconds;
        Delta = seconds * Scale;
        m_UnscaledNow += seconds;
        m_Now += Delta;
        SmoothDelta = FrameCount == 1 ? Delta : SmoothDelta + ((Delta - SmoothDelta) * 0.2f);
    }
}
