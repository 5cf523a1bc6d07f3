/*
 * Awaits the task that the caller object returns and logs a warning when the time from call to
 * completion exceeds the limit.
 */
using zorv.log;
using zorv.utils;

namespace zorv.scheduler;

/// <summary>Runs an asynchronous method and warns when it takes long.</summary>
internal sealed class AsyncTaskWrap(MethodCaller caller, string dbgInfo, int asyncTaskWarnTimeMs) : IRunnableTask
{
    private static readonly FieldLogger log = FieldLogger.Guarded(nameof(AsyncTaskWrap));

    public async Task Run()
    {
        long start = TimeUtil.GetTickCount();
        // Anything but a Task fails here, and a failure leaves Run before the duration is checked.
        await (Task)caller.Call()!;
        long elapsed = TimeUtil.GetTickCount() - start;
        if (elapsed > asyncTaskWarnTimeMs)
        {
            log.Warn().With("info", dbgInfo).With("timems", elapsed).Log("bean scheduler task take too many time");
        }
    }

    public override string ToString() => dbgInfo;
}
