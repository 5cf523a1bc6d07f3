/*
 * Counts down a length obtained from nextDelayMs: Reset draws it, and Tick lets Delay.Advance use
 * up the time and return the rest.
 */
using zorv.utils;

namespace zorv.action;

/// <summary>Waits for a time that is drawn anew for each run.</summary>
public class RandomDelayAction : IAction
{
    private readonly Func<int> nextDelayMs;
    private int totalDelayMs;
    private int curDelayMs;

    public RandomDelayAction(Func<int> nextDelayMs, string name = "")
    {
        this.nextDelayMs = nextDelayMs;
        Name = string.IsNullOrEmpty(name) ? GetType().Name : name;
        // Draws the first length, so nextDelayMs must be ready to be called during construction.
        Reset();
    }

    public string Name { get; }

    public bool IsFinished => curDelayMs >= totalDelayMs;

    public void Cancel() => curDelayMs = totalDelayMs;

    public void Reset()
    {
        curDelayMs = 0;
        totalDelayMs = nextDelayMs();
        // A draw of 0 is allowed: the action is then finished at once and Tick returns all its
        // time.
        Args.Verify(totalDelayMs >= 0);
    }

    public int Tick(int deltaMs) => Delay.Advance(ref curDelayMs, totalDelayMs, deltaMs);

    public string DbgInfo() => Delay.DbgInfo(this, curDelayMs, totalDelayMs);
}
