using System.Runtime.CompilerServices;

namespace zorv.utils;

/// <summary>
/// Brings together the routine that awaits an operation and the producer that completes it. Whichever comes second
/// resumes the routine.
/// </summary>
internal struct AwaiterContinuation
{
    private static readonly object completed = new();

    // The operation for which this thread is resuming a routine only to fail it.
    [ThreadStatic]
    private static object? refusing;

    // None at first, then the routine's Waiter or Completed, whichever comes first.
    private object? state;

    /// <summary>Fails a routine that came to await the operation while another one was waiting for it.</summary>
    public static void ThrowIfRefused(object operation)
    {
        if (refusing == operation)
        {
            refusing = null;
            throw new InvalidOperationException("operation awaited twice");
        }
    }

    /// <summary>Registers the calling thread's routine, or resumes it at once when the operation is complete or taken.</summary>
    public void Register(object operation, Action resume)
    {
        var waiter = new Waiter(resume, Environment.CurrentManagedThreadId, SynchronizationContext.Current);
        object? first = Interlocked.CompareExchange(ref state, waiter, null);
        if (first is null)
        {
            return;
        }

        // Thrown from here, an error would pass the routine by and end the process.
        Action next = first == completed ? resume : Refusal(operation, resume);

        // A routine that awaits one complete operation after the other would go deeper with each.
        if (RuntimeHelpers.TryEnsureSufficientExecutionStack())
        {
            next();
        }
        else
        {
            (waiter.Context ?? new SynchronizationContext()).Post(static action => ((Action)action!)(), next);
        }
    }

    /// <summary>Resumes the routine on its own context, or on this thread if it has none or is this thread's.</summary>
    public void Complete(object operation)
    {
        if (Interlocked.Exchange(ref state, completed) is not Waiter waiter)
        {
            return;
        }

        if (waiter.Context is null || waiter.ThreadId == Environment.CurrentManagedThreadId)
        {
            waiter.Resume();
        }
        else
        {
            waiter.Context.Post(_ => waiter.Resume(), operation);
        }
    }

    private static Action Refusal(object operation, Action resume) => () =>
    {
        refusing = operation;
        try
        {
            resume();
        }
        finally
        {
            refusing = null;
        }
    };

    private sealed record Waiter(Action Resume, int ThreadId, SynchronizationContext? Context);
}
