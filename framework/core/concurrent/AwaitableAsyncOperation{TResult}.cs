/*
 * Carries one result or error text from a producer to a single awaiting routine. Each Notify
 * method stores its outcome before completing the continuation, since the routine may resume
 * inside that call and read it through GetResult.
 */
using System.Runtime.CompilerServices;

namespace zorv.utils;

/// <inheritdoc cref="AwaitableAsyncOperation"/>
public class AwaitableAsyncOperation<TResult> : INotifyable, INotifyCompletion
{
    private AwaiterContinuation continuation;
    private TResult res = default!;
    private string? exceptionInfo;

    /// <inheritdoc cref="AwaitableAsyncOperation.IsCompleted"/>
    public bool IsCompleted => false;

    public AwaitableAsyncOperation<TResult> GetAwaiter() => this;

    public void OnCompleted(Action continuation) => this.continuation.Register(this, continuation);

    public TResult GetResult()
    {
        AwaiterContinuation.ThrowIfRefused(this);
        return exceptionInfo is null ? res : throw new Exception(exceptionInfo);
    }

    public void NotifyResult(object? result)
    {
        // The cast comes first: a result of another type throws to the producer, and the operation
        // stays incomplete.
        res = (TResult)result!;
        continuation.Complete(this);
    }

    public void NotifyException(string exception)
    {
        exceptionInfo = exception ?? "";
        continuation.Complete(this);
    }
}
