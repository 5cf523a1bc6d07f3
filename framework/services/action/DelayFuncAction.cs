/*
 * Counts down through Delay.Advance and calls func in the tick that reaches the total; Cancel
 * jumps to the end without calling it.
 */
using zorv.utils;

namespace zorv.action;

/// <summary>Calls a function once when a delay has passed.</summary>
public class DelayFuncAction : IAction
{
    public int totalDelayMs;
    public int curDelayMs;

    private readonly Action func;

    public DelayFuncAction(int delayMs, Action func, string name = "")
    {
        Args.Verify(func is not null && delayMs >= 0);
        this.func = func;
        // A delay of 0 becomes 1, since a total of 0 would count as finished from the start and
        // func would never run.
        totalDelayMs = Math.Max(1, delayMs);
        Name = string.IsNullOrEmpty(name) ? GetType().Name : name;
    }

    public string Name { get; }

    public bool IsFinished => curDelayMs >= totalDelayMs;

    public void Cancel() => curDelayMs = totalDelayMs;

    public void Reset() => curDelayMs = 0;

    public int Tick(int deltaMs)
    {
        // Taken before the advance, so that only the step from unfinished to finished calls func,
        // not later ticks.
        bool wasFinished = IsFinished;
        int left = Delay.Advance(ref curDelayMs, totalDelayMs, deltaMs);
        if (IsFinished && !wasFinished)
        {
            func();
        }

        return left;
    }

    public string DbgInfo() => Delay.DbgInfo(this, curDelayMs, totalDelayMs);
}
