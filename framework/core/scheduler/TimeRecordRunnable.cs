/*
 * Times one call on the calling thread and checks the time only after the call returns, so a call
 * that ends in an exception is never reported as slow.
 */
using zorv.log;
using zorv.utils;

namespace zorv.scheduler;

/// <summary>Runs a method and warns when it takes long.</summary>
internal sealed class TimeRecordRunnable(MethodCaller caller, string dbgInfo, int taskWarnTimeMs) : IRunnable
{
    private static readonly FieldLogger log = FieldLogger.Guarded(nameof(TimeRecordRunnable));

    public void Run()
    {
        long start = TimeUtil.GetTickCount();
        caller.Call();
        long elapsed = TimeUtil.GetTickCount() - start;
        // A call that takes exactly taskWarnTimeMs logs nothing.
        if (elapsed > taskWarnTimeMs)
        {
            log.Warn().With("info", dbgInfo).With("timems", elapsed).Log("bean scheduler task take too many time");
        }
    }
}
