using System.Runtime.CompilerServices;

namespace zorv.utils;

/// <summary>
/// Brings together the routine that awaits an operation and the producer that completes it. Whichever comes second
/// resumes the routine.
/// </summary>
internal struct AwaiterContinuation
{
    private static readonly Action Completed = () => { };

    // None at first, then the routine's or Completed, whichever comes first.
    private Action? continuation;
    private int threadId;
    private SynchronizationContext? context;

    /// <summary>Registers the calling thread's routine, or resumes it at once when the operation is complete.</summary>
    public void Register(Action resume)
    {
        threadId = Environment.CurrentManagedThreadId;
        context = SynchronizationContext.Current;
        Action? first = Interlocked.CompareExchange(ref continuation, resume, null);
        if (first is null)
        {
            return;
        }

        if (first != Completed)
        {
            throw new InvalidOperationException("operation awaited twice");
        }

        // A routine that awaits one complete operation after the other would go deeper with each.
        if (RuntimeHelpers.TryEnsureSufficientExecutionStack())
        {
            resume();
        }
        else
        {
            (context ?? new SynchronizationContext()).Post(static state => ((Action)state!)(), resume);
        }
    }

    /// <summary>Resumes the routine on its own context, or on this thread if it has none or is this thread's.</summary>
    public void Complete(object operation)
    {
        Action? resume = Interlocked.Exchange(ref continuation, Completed);
        if (resume is null || resume == Completed)
        {
            return;
        }

        if (context is null || threadId == Environment.CurrentManagedThreadId)
        {
            resume();
        }
        else
        {
            context.Post(_ => resume(), operation);
        }
    }
}
