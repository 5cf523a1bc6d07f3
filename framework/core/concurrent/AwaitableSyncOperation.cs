/*
 * Passes a result or an error text between threads: the Notify methods store it before they set
 * the event, and Wait reads it only afterwards.
 */
namespace zorv.utils;

/// <summary>An operation that a producer completes by hand while one consumer blocks on it.</summary>
public class AwaitableSyncOperation<TResult> : INotifyable
{
    private readonly AutoResetEvent eventSet = new(false);
    private TResult res = default!;
    private string? exception;
    private bool finished;

    public void NotifyResult(object? result)
    {
        res = (TResult)result!;
        finished = true;
        eventSet.Set();
    }

    public void NotifyException(string exception)
    {
        this.exception = exception ?? "";
        finished = true;
        eventSet.Set();
    }

    /// <summary>
    /// A successful wait resets the event, so one notification serves one Wait. A timeout of 0 only
    /// polls.
    /// </summary>
    public TResult Wait(int timeoutMs)
    {
        if (!eventSet.WaitOne(timeoutMs) || !finished)
        {
            throw new Exception("wait time out");
        }

        return exception is null ? res : throw new Exception(exception);
    }
}
