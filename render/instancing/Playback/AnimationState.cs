using Engine;
using Engine.Graphics;

namespace Skeleton.Gpu;

/// <summary>Plays one baked animation at a time, cross-fades from the one before, and tells what happens on the way.</summary>
public sealed class AnimationState
{
    // An absurd time step must not queue events until the memory is full.
    private const int MostLoopsInOneUpdate = 100;

    public float timeScale = 1;

    /// <summary>Seconds of the cross-fade that each new entry gets.</summary>
    public float defaultMixDuration = TrackEntry.DefaultMixDuration;

    internal bool animationsChanged;

    private readonly ObjectPool<TrackEntry> m_trackEntryPool = new(() => new TrackEntry(), entry => entry.Reset());
    private readonly SkeletonGpuData m_instancingData;
    private readonly PropertyBlock m_materialBlock = new();
    private readonly EventQueue m_eventQueue;

    public AnimationState(SkeletonGpuData instancingData)
    {
        m_instancingData = instancingData;
        m_eventQueue = new EventQueue(this, m_trackEntryPool);
        m_eventQueue.AnimationsChanged += () => animationsChanged = true;
    }

    public delegate void TrackEntryDelegate(TrackEntry trackEntry);

    public delegate void TrackEntryEventDelegate(TrackEntry trackEntry, AnimationEvent e);

    /// <inheritdoc cref="TrackEntry.Start"/>
    public event TrackEntryDelegate? Start;

    /// <inheritdoc cref="TrackEntry.Interrupt"/>
    public event TrackEntryDelegate? Interrupt;

    /// <inheritdoc cref="TrackEntry.End"/>
    public event TrackEntryDelegate? End;

    public event TrackEntryDelegate? Dispose;

    /// <inheritdoc cref="TrackEntry.Complete"/>
    public event TrackEntryDelegate? Complete;

    public event TrackEntryEventDelegate? Event;

    public TrackEntry? currentEntry { get; private set; }

    public TrackEntry? GetCurrent() => currentEntry;

    /// <summary>Forgets the playing entry without telling anyone.</summary>
    public void ClearTrack() => currentEntry = null;

    /// <summary>Cross-fades to an animation, even to the one that is playing.</summary>
    /// <returns>None, and nothing changes, when there is no such animation or it has no frames.</returns>
    public TrackEntry? SetAnimation(string name, bool loop)
    {
        if (m_instancingData.FindAnimation(name) is not { IsValid: true } animation)
        {
            return null;
        }

        // An entry that was never updated was never seen: the new one fades from what was there before it.
        bool interrupt = true;
        if (currentEntry is { nextTrackLast: TrackEntry.Never } unseen)
        {
            m_eventQueue.Interrupt(unseen);
            m_eventQueue.End(unseen);
            currentEntry = unseen.mixingFrom;
            interrupt = false;
        }

        TrackEntry entry = NewTrackEntry(animation, loop);
        SetCurrent(entry, interrupt);
        m_eventQueue.Drain();
        return entry;
    }

    public void SetAnimation(Animation? animation, bool loop)
    {
        if (animation is { IsValid: true })
        {
            SetAnimation(animation.name, loop);
        }
    }

    /// <summary>Writes the current frame into the skeleton's own renderer. The batch renderer reads the state itself instead.</summary>
    public void Apply(SkeletonGpu skeletonGPU)
    {
        if (currentEntry is not { } entry || skeletonGPU.renderingMode != SkeletonGpu.RenderingMode.Instancing)
        {
            return;
        }

        (float preAnimIndex, float transitionProgress) = entry.Mix;
        m_materialBlock.Clear();
        skeletonGPU.GetPropertyBlock(m_materialBlock);
        m_materialBlock.SetFloat(SkeletonShader.FrameIndex, entry.curFrame);
        m_materialBlock.SetFloat(SkeletonShader.FlipX, skeletonGPU.FlipSign);
        m_materialBlock.SetFloat(SkeletonShader.PreAnimIndex, preAnimIndex);
        m_materialBlock.SetFloat(SkeletonShader.TransitionProgress, transitionProgress);
        skeletonGPU.SetPropertyBlock(m_materialBlock);
    }

    internal void Update(float delta)
    {
        if (currentEntry is { } entry)
        {
            delta *= timeScale;
            entry.trackTime += delta * entry.timeScale;
            entry.UpdateFrameData();
            UpdateMixingFrom(entry, delta);
            QueueEvents(entry);
        }

        m_eventQueue.Drain();
    }

    internal void OnStart(TrackEntry entry) => EventQueue.Tell(Start, entry);

    internal void OnInterrupt(TrackEntry entry) => EventQueue.Tell(Interrupt, entry);

    internal void OnEnd(TrackEntry entry) => EventQueue.Tell(End, entry);

    internal void OnDispose(TrackEntry entry) => EventQueue.Tell(Dispose, entry);

    internal void OnComplete(TrackEntry entry) => EventQueue.Tell(Complete, entry);

    internal void OnEvent(TrackEntry entry, AnimationEvent e) => EventQueue.Tell(Event, entry, e);

    private TrackEntry NewTrackEntry(Animation animation, bool loop)
    {
        TrackEntry entry = m_trackEntryPool.Take();
        entry.animation = animation;
        entry.animationEnd = animation.duration;
        entry.isLoop = loop;
        entry.mixDuration = defaultMixDuration;
        entry.curFrame = animation.frameOffset;
        return entry;
    }

    private void SetCurrent(TrackEntry entry, bool interrupt)
    {
        if (currentEntry is { } from)
        {
            if (interrupt)
            {
                m_eventQueue.Interrupt(from);
            }

            // Only one level is mixed. Unlink the older entry, or quick changes would grow an endless chain.
            from.mixingFrom?.mixingTo = null;
            from.mixingFrom = null;
            from.mixingTo = entry;
            entry.mixingFrom = from;
        }

        currentEntry = entry;
    }

    /// <returns>Whether no cross-fade remains.</returns>
    private bool UpdateMixingFrom(TrackEntry to, float delta)
    {
        if (to.mixingFrom is not { } from)
        {
            return true;
        }

        if (to.mixDuration > 0 && (to.nextTrackLast == TrackEntry.Never || to.mixTime < to.mixDuration))
        {
            from.trackTime += from.timeScale * delta;
            from.UpdateFrameData();
            to.mixTime += delta;
            return false;
        }

        to.mixingFrom = null;
        m_eventQueue.End(from);
        return true;
    }

    private void QueueEvents(TrackEntry entry)
    {
        if (entry.animation is not { } animation)
        {
            return;
        }

        (float last, float now, float span) = (entry.animationLast, entry.nextAnimationLast, entry.Span);
        if (animation.events is { } events)
        {
            // Counted from the wrapped times: dividing the track time alone may round up to a loop that hasn't begun.
            float loops = entry.isLoop && span > 0 ? MathF.Round((entry.trackTime - now - (entry.trackLast - last)) / span) : 0;
            float from = last;
            for (int i = 0; i < loops && i < MostLoopsInOneUpdate; i++)
            {
                QueueEventsBetween(entry, events, from, MathF.BitIncrement(entry.animationEnd));
                from = entry.animationStart;
            }

            QueueEventsBetween(entry, events, from, now);
        }

        bool completes = entry.isLoop
            ? span == 0 || (int)(entry.trackTime / span) > Math.Max(0, (int)(entry.trackLast / span))
            : now >= entry.animationEnd && last < entry.animationEnd;
        if (completes)
        {
            m_eventQueue.Complete(entry);
        }
    }

    private void QueueEventsBetween(TrackEntry entry, AnimationEvent[] events, float from, float before)
    {
        foreach (AnimationEvent e in events)
        {
            if (from <= e.time && e.time < before)
            {
                m_eventQueue.Event(entry, e);
            }
        }
    }
}
