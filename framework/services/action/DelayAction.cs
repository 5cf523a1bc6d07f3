/*
 * Counts ticks up to a fixed total: Tick lends curDelayMs to Delay.Advance and returns the unused
 * milliseconds, while Cancel jumps to the end.
 */
using zorv.utils;

namespace zorv.action;

/// <summary>Waits for a fixed time.</summary>
public class DelayAction : IAction
{
    private readonly int totalDelayMs;
    private int curDelayMs;

    public DelayAction(int totalDelayMs, string name = "")
    {
        // With a total of 0, IsFinished would be true before the first tick.
        Args.Verify(totalDelayMs > 0);
        this.totalDelayMs = totalDelayMs;
        Name = string.IsNullOrEmpty(name) ? GetType().Name : name;
    }

    public string Name { get; }

    public bool IsFinished => curDelayMs >= totalDelayMs;

    public void Cancel() => curDelayMs = totalDelayMs;

    public void Reset() => curDelayMs = 0;

    public int Tick(int deltaMs) => Delay.Advance(ref curDelayMs, totalDelayMs, deltaMs);

    public string DbgInfo() => Delay.DbgInfo(this, curDelayMs, totalDelayMs);
}
