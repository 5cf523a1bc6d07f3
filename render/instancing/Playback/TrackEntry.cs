using static Skeleton.Gpu.AnimationState;

namespace Skeleton.Gpu;

/// <summary>One playback of an animation. It is pooled and reused after its End event: don't keep it longer.</summary>
public sealed class TrackEntry
{
    internal const float DefaultMixDuration = 0.2f;

    /// <summary>The value of the "last" time fields before the first update.</summary>
    internal const float Never = -1;

    public TrackEntryEventDelegate? Event;
    public Animation? animation;

    /// <summary>The entry that this one cross-fades from.</summary>
    public TrackEntry? mixingFrom;

    /// <summary>The entry that replaced this one.</summary>
    public TrackEntry? mixingTo;

    public float animationStart;

    /// <summary>The animation time of the update before the latest.</summary>
    public float animationLast;

    /// <summary>The animation time of the latest update.</summary>
    public float nextAnimationLast;

    public float timeScale;

    /// <summary>Seconds played, already scaled.</summary>
    public float trackTime;

    /// <summary>The track time of the update before the latest.</summary>
    public float trackLast;

    /// <summary>The track time of the latest update.</summary>
    public float nextTrackLast;

    public float mixDuration = DefaultMixDuration;
    public float mixTime;
    public bool isLoop;

    /// <summary>The game's own: nothing here reads or writes it.</summary>
    public float transitionProgress;

    /// <summary>Never raised.</summary>
    public event TrackEntryDelegate? Start;

    /// <summary>Another entry has taken its place.</summary>
    public event TrackEntryDelegate? Interrupt;

    /// <summary>Raised when it has faded out; not raised if its successor is replaced before that.</summary>
    public event TrackEntryDelegate? End;

    public event TrackEntryDelegate? Dispose;

    /// <summary>It has reached its end, or the end of a loop.</summary>
    public event TrackEntryDelegate? Complete;

    public float animationEnd { get; internal set; }

    /// <summary>Where it stands among the frames of all animations; the fraction lies between two frames.</summary>
    public float curFrame { get; internal set; }

    /// <summary>Seconds within the animation. Without a loop they grow past its end.</summary>
    public float animationTime
    {
        get
        {
            if (isLoop)
            {
                return Span == 0 ? animationStart : animationStart + (trackTime % Span);
            }

            float time = trackTime + animationStart;
            return animationEnd >= animation?.duration ? time : Math.Min(time, animationEnd);
        }
    }

    public bool isComplete => trackTime >= Span;

    internal float Span => animationEnd - animationStart;

    /// <summary>What the shader is told of the cross-fade.</summary>
    internal (float PreAnimIndex, float TransitionProgress) Mix =>
        mixingFrom != null && mixDuration > 0 ? (mixingFrom.curFrame, mixTime / mixDuration) : (-1, 1);

    public void Reset()
    {
        Start = Interrupt = End = Dispose = Complete = null;
        Event = null;
        animation = null;
        mixingFrom = mixingTo = null;
        animationStart = animationEnd = trackTime = mixTime = 0;
        isLoop = false;
        timeScale = 1;
        mixDuration = DefaultMixDuration;
        animationLast = nextAnimationLast = trackLast = nextTrackLast = Never;
    }

    internal void UpdateFrameData()
    {
        if (animation == null)
        {
            return;
        }

        float time = animationTime;
        float frame = time / animation.frameInterval;
        if (!isLoop && frame >= animation.frameCount - 1)
        {
            frame = animation.frameCount - 1;
        }

        // The modulo is slow and seldom needed here.
        curFrame = (Math.Abs(frame) < animation.frameCount ? frame : frame % animation.frameCount) + animation.frameOffset;
        (animationLast, nextAnimationLast) = (nextAnimationLast, time);
        (trackLast, nextTrackLast) = (nextTrackLast, trackTime);
    }

    internal void OnStart() => EventQueue.Tell(Start, this);

    internal void OnInterrupt() => EventQueue.Tell(Interrupt, this);

    internal void OnEnd() => EventQueue.Tell(End, this);

    internal void OnDispose() => EventQueue.Tell(Dispose, this);

    internal void OnComplete() => EventQueue.Tell(Complete, this);

    internal void OnEvent(AnimationEvent e) => EventQueue.Tell(Event, this, e);
}
