namespace zorv.scheduler;

/// <summary>Ends a periodic task; a run in flight still goes on to its end.</summary>
public class SchedulerFuture(ScheduleTask task)
{
    public void Cancel() => task.canceled = true;
}
