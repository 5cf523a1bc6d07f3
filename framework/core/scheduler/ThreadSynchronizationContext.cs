using System.Collections.Concurrent;
using zorv.log;

namespace zorv.scheduler;

/// <summary>Queues what is posted until the thread that owns the context runs it by <see cref="Update"/>.</summary>
public class ThreadSynchronizationContext : SynchronizationContext
{
    private const int MAX_PENDING_ACTION = 262144;

    private static readonly FieldLogger log = FieldLogger.Guarded(nameof(ThreadSynchronizationContext));

    private readonly BlockingCollection<Request> queue = [];

    private readonly record struct Request(SendOrPostCallback Callback, object? State);

    public override void Post(SendOrPostCallback callback, object? state) => queue.Add(new Request(callback, state));

    /// <summary>Posts only while the queue is not too long, and throws otherwise.</summary>
    public void TryPost(SendOrPostCallback callback, object? state)
    {
        if (queue.Count >= MAX_PENDING_ACTION)
        {
            throw new Exception("ThreadSynchronizationContext queue nealy full");
        }

        if (!queue.TryAdd(new Request(callback, state)))
        {
            throw new Exception("ThreadSynchronizationContext queue full");
        }
    }

    /// <summary>Runs what is posted until the time is up, and waits for more when there is nothing.</summary>
    public void Update(int blockMs)
    {
        // Not the wall clock, which may be set back.
        long deadline = Environment.TickCount64 + blockMs;
        for (long left = blockMs; left > 0; left = deadline - Environment.TickCount64)
        {
            if (!queue.TryTake(out Request request, (int)left))
            {
                return;
            }

            try
            {
                request.Callback(request.State);
            }
            catch (Exception e)
            {
                log.Error().With(e).Log("run action exception");
            }
        }
    }
}
