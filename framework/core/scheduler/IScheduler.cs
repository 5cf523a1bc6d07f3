namespace zorv.scheduler;

/// <summary>Runs commands once, or again and again with a period.</summary>
public interface IScheduler
{
    SchedulerFuture Schedule(Runnable command, int periodSec);

    void Execute(Runnable command);

    SchedulerFuture Schedule(IRunnable command, int periodSec);

    void Execute(IRunnable command);

    SchedulerFuture Schedule(RunnableTask command, int periodSec);

    SchedulerFuture Schedule(IRunnableTask command, int periodSec);
}
