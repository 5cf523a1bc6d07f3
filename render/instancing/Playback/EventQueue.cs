/*
 * Holds back what AnimationState reports while it changes its entries, and delivers it in the
 * order queued when the state calls Drain. Each delivery tells the entry's own handlers first,
 * then the state's. End leads on to Dispose, after which the entry goes back to the pool that the
 * state takes new entries from. AnimationsChanged doesn't wait for Drain: it is raised at the
 * moment of queueing.
 */
using Engine;
using static Skeleton.Gpu.AnimationState;

namespace Skeleton.Gpu;

/// <summary>Queues track events until the animation state is consistent again, so that handlers may safely call into it.</summary>
internal sealed class EventQueue(AnimationState state, ObjectPool<TrackEntry> trackEntryPool)
{
    private readonly List<EventQueueEntry> eventQueueEntries = [];
    private bool drainDisabled;

    public event Action? AnimationsChanged;

    private enum EventType
    {
        Start,
        Interrupt,
        End,
        Dispose,
        Complete,
        Event,
    }

    public static void Tell(TrackEntryDelegate? handlers, TrackEntry entry) =>
        TellEach(handlers, entry, static (handler, entry) => handler(entry));

    /// <summary>
    /// The pair carries both arguments through the single one of TellEach, so the static lambda
    /// captures nothing.
    /// </summary>
    public static void Tell(TrackEntryEventDelegate? handlers, TrackEntry entry, AnimationEvent e) =>
        TellEach(handlers, (entry, e), static (handler, told) => handler(told.entry, told.e));

    public void Start(TrackEntry entry)
    {
        eventQueueEntries.Add(new EventQueueEntry(EventType.Start, entry));
        AnimationsChanged?.Invoke();
    }

    public void Interrupt(TrackEntry entry) => eventQueueEntries.Add(new EventQueueEntry(EventType.Interrupt, entry));

    public void End(TrackEntry entry)
    {
        eventQueueEntries.Add(new EventQueueEntry(EventType.End, entry));
        AnimationsChanged?.Invoke();
    }

    public void Dispose(TrackEntry entry) => eventQueueEntries.Add(new EventQueueEntry(EventType.Dispose, entry));

    public void Complete(TrackEntry entry) => eventQueueEntries.Add(new EventQueueEntry(EventType.Complete, entry));

    public void Event(TrackEntry entry, AnimationEvent e) => eventQueueEntries.Add(new EventQueueEntry(EventType.Event, entry, e));

    /// <summary>What handlers queue meanwhile is delivered too, after the rest.</summary>
    public void Drain()
    {
        if (drainDisabled)
        {
            // A handler that calls SetAnimation arrives here while the outer loop still runs. That
            // loop delivers the new events, so deliveries don't nest.
            return;
        }

        drainDisabled = true;
        // Count is read again on each pass: if two events are queued and the first handler adds
        // one, i goes on to 2. A foreach would throw on that change.
        for (int i = 0; i < eventQueueEntries.Count; i++)
        {
            Deliver(eventQueueEntries[i]);
        }

        Clear();
        drainDisabled = false;
    }

    public void Clear() => eventQueueEntries.Clear();

    // A handler that throws doesn't keep the others from running.
    private static void TellEach<THandler, T>(THandler? handlers, T told, Action<THandler, T> call)
        where THandler : Delegate
    {
        // Without subscribers the delegate is null, which enumerates as empty.
        foreach (THandler handler in Delegate.EnumerateInvocationList(handlers))
        {
            try
            {
                call(handler, told);
            }
            catch (Exception e)
            {
                EngineConsole.Exception(e);
            }
        }
    }

    private void Deliver(EventQueueEntry queued)
    {
        TrackEntry entry = queued.entry;
        switch (queued.type)
        {
            case EventType.Start:
                entry.OnStart();
                state.OnStart(entry);
                break;
            case EventType.Interrupt:
                entry.OnInterrupt();
                state.OnInterrupt(entry);
                break;
            case EventType.End:
                entry.OnEnd();
                state.OnEnd(entry);
                // End brings Dispose with it, so queueing both for one entry would return it to
                // the pool twice.
                goto case EventType.Dispose;
            case EventType.Dispose:
                entry.OnDispose();
                state.OnDispose(entry);
                // Must follow both calls: from here on the pool may hand the entry out for another
                // animation.
                trackEntryPool.Return(entry);
                break;
            case EventType.Complete:
                entry.OnComplete();
                state.OnComplete(entry);
                break;
            case EventType.Event:
                // Only the Event method queues this type, with its AnimationEvent, so e is set
                // here.
                entry.OnEvent(queued.e!);
                state.OnEvent(entry, queued.e!);
                break;
        }
    }

    private readonly record struct EventQueueEntry(EventType type, TrackEntry entry, AnimationEvent? e = null);
}
