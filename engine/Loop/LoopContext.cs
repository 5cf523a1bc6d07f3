using System.Collections.Concurrent;

namespace Engine;

/// <summary>Brings continuations of awaited work back to the loop's thread.</summary>
internal sealed class LoopContext : SynchronizationContext
{
    private readonly ConcurrentQueue<(SendOrPostCallback Call, object? State)> m_Posted = new();
    private readonly Thread m_Thread = Thread.CurrentThread;

    public override void Post(SendOrPostCallback d, object? state) => m_Posted.Enqueue((d, state));

    public override void Send(SendOrPostCallback d, object? state)
    {
        if (Thread.CurrentThread == m_Thread)
        {
            d(state);
            return;
        }

        using var done = new ManualResetEventSlim();
        Exception? fault = null;
        Post(_ =>
        {
            try
            {
                d(state);
            }
            catch (Exception e)
            {
                fault = e;
            }

            done.Set();
        }, null);
        done.Wait();
        if (fault != null)
        {
            throw new AggregateException(fault);
        }
    }

    public override SynchronizationContext CreateCopy() => this;

    /// <summary>Runs what has been posted so far, with what that posts in turn up to a bound: endless posting must not stop the frames.</summary>
    public void Run()
    {
        for (int budget = Math.Max(1000, m_Posted.Count); budget > 0 && m_Posted.TryDequeue(out (SendOrPostCallback Call, object? State) next); budget--)
        {
            LifeCycle.Guard(next, static n => n.Call(n.State));
        }
    }
}
