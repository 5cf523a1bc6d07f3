using System.Runtime.CompilerServices;

namespace zorv.utils;

/// <summary>
/// An operation that a producer completes by hand. The routine that awaits it resumes on its own synchronization
/// context.
/// </summary>
public class AwaitableAsyncOperation : INotifyCompletion
{
    private AwaiterContinuation continuation;
    private string? exceptionInfo;

    /// <summary>Never true, so that an awaiting routine always goes through <see cref="OnCompleted"/>.</summary>
    public bool IsCompleted => false;

    public AwaitableAsyncOperation GetAwaiter() => this;

    public void OnCompleted(Action continuation) => this.continuation.Register(this, continuation);

    public void GetResult()
    {
        AwaiterContinuation.ThrowIfRefused(this);
        if (exceptionInfo is not null)
        {
            throw new Exception(exceptionInfo);
        }
    }

    public void NotifyResult() => continuation.Complete(this);

    public void NotifyException(string exception)
    {
        exceptionInfo = exception ?? "";
        continuation.Complete(this);
    }
}
