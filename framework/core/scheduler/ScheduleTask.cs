namespace zorv.scheduler;

/// <summary>A periodic task of a <see cref="SingleThreadScheduler"/>.</summary>
public class ScheduleTask
{
    /// <summary>False while an asynchronous run is in flight.</summary>
    internal bool finished = true;

    internal volatile bool canceled;

    internal ScheduleTask(Func<ScheduleTask, Task> run, int periodTick)
    {
        Command = () => run(this);
        PeriodTick = periodTick;
    }

    public RunnableTask Command { get; }

    /// <summary>The period, in cycles of the scheduler.</summary>
    public int PeriodTick { get; }

    /// <summary>The cycles since the last start.</summary>
    public int NextRunTick { get; internal set; }
}
