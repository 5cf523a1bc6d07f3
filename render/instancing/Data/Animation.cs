namespace Skeleton.Gpu;

/// <summary>One baked animation: a run of the skeleton's frames.</summary>
public sealed class Animation
{
    public Animation(string animationName, int fps, int frameOffset, int frameCount, AnimationEvent[]? events)
    {
        name = animationName;
        this.fps = fps;
        this.frameOffset = frameOffset;
        this.frameCount = frameCount;
        this.events = events;
        frameInterval = 1f / fps;
        duration = frameInterval * (frameCount - 1);
    }

    public string name { get; }

    public int fps { get; }

    /// <summary>The number of its first frame among those of all animations.</summary>
    public int frameOffset { get; }

    public int frameCount { get; }

    /// <summary>Seconds from the first frame to the last: 31 frames at 30 a second last one second.</summary>
    public float duration { get; }

    public float frameInterval { get; }

    public AnimationEvent[]? events { get; }

    public bool IsValid => frameCount > 0;
}
