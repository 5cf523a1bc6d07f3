using System.Collections.Concurrent;

namespace Engine;

/// <summary>Brings continuations of awaited work back to the loop's thread.</summary>
internal sealed class LoopContext : SynchronizationContext
{
    private readonly ConcurrentQueue<(SendOrPostCallback Call, object? State)> m_Posted = new();
    private readonly Thread m_Thread = Thread.CurrentThread;
    private volatile bool m_IsClosed;

    public override void Post(SendOrPostCallback d, object? state)
    {
        m_Posted.Enqueue((d, state));
        if (m_IsClosed)
        {
            Close();
        }
    }

    public override void Send(SendOrPostCallback d, object? state)
    {
        if (Thread.CurrentThread == m_Thread)
        {
            d(state);
            return;
        }

        var call = new SentCall(d, state);
        Post(static sent => ((SentCall)sent!).Run(), call);
        call.Task.GetAwaiter().GetResult();
    }

    public override SynchronizationContext CreateCopy() => this;

    /// <summary>
    /// Runs what has been posted so far, with what that posts in turn up to a bound: endless posting must not stop the
    /// frames.
    /// </summary>
    public void Run()
    {
        int budget = Math.Max(1000, m_Posted.Count);
        while (budget-- > 0 && m_Posted.TryDequeue(out (SendOrPostCallback Call, object? State) next))
        {
            LifeCycle.Guard(next, static n => n.Call(n.State));
        }
    }

    /// <summary>Drops what was posted, now and later: it was meant for a world that is gone. Nobody is left waiting for it.</summary>
    public void Close()
    {
        m_IsClosed = true;
        while (m_Posted.TryDequeue(out (SendOrPostCallback Call, object? State) dropped))
        {
            (dropped.State as SentCall)?.TrySetException(new ObjectDisposedException(nameof(GameLoop)));
        }
    }

    private sealed class SentCall(SendOrPostCallback call, object? state) : TaskCompletionSource
    {
        public void Run()
        {
            try
            {
                call(state);
                TrySetResult();
            }
            catch (Exception e)
            {
                TrySetException(e);
            }
        }
    }
}
