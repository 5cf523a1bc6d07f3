namespace nerithbase.zorv.scheduler;

/// <summary>One job of a <see cref="TaskSchedulerManager"/>.</summary>
public class JobItem
{
    /// <summary>The pause before each run.</summary>
    public int IntervalSec { get; set; }

    public required Func<Task> Action { get; set; }

    public required string Info { get; set; }

    public override string ToString() => $"info: {Info}, interval: {IntervalSec}s";
}
