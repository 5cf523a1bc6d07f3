namespace Engine.Net;

/// <summary>
/// A sent <see cref="WebRequest"/>. It completes in the synchronization context of the thread that sent the
/// request, so a caller on a frame loop sees the outcome between two of its own steps; without a context it
/// completes on a worker thread.
/// </summary>
public sealed class WebRequestOperation
{
    private readonly Lock gate = new();
    private readonly TaskCompletionSource completion = new();
    private Action<WebRequestOperation>? completed;
    private volatile bool isDone;

    internal WebRequestOperation()
    {
    }

    public bool IsDone => isDone;

    /// <summary>Completes with the operation and never fails: the outcome is read from the request.</summary>
    public Task Task => completion.Task;

    /// <summary>Raised once. A handler that comes after completion runs at once.</summary>
    public event Action<WebRequestOperation> Completed
    {
        add
        {
            lock (gate)
            {
                if (!isDone)
                {
                    completed += value;
                    return;
                }
            }

            value(this);
        }
        remove
        {
            lock (gate)
            {
                completed -= value;
            }
        }
    }

    internal void Complete()
    {
        Action<WebRequestOperation>? handlers;
        lock (gate)
        {
            isDone = true;
            handlers = completed;
            completed = null;
        }

        try
        {
            handlers?.Invoke(this);
        }
        finally
        {
            completion.SetResult();
        }
    }
}
