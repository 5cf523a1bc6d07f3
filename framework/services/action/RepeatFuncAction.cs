/*
 * Adds up tick time in roundDelayMs and calls the function once for each full period, so one long
 * tick may make several calls. With maxRound of 1 or more, curRound decides when it is finished;
 * otherwise only the isFinished flag does. Time short of a period is kept for the next tick, and
 * time after the end goes back to the caller.
 */
using zorv.utils;

namespace zorv.action;

/// <summary>
/// Calls a function at the end of each period, a number of times, or without end when that number is below 1.
/// </summary>
public class RepeatFuncAction : IAction
{
    private readonly Action repeateAction;
    private readonly int periodMs;
    private readonly int maxRound;
    private int curRound;
    private int roundDelayMs;
    private bool isFinished;

    public RepeatFuncAction(int periodMs, int maxRound, Action act, string name = "")
    {
        Args.Verify(periodMs > 0);
        this.periodMs = periodMs;
        this.maxRound = maxRound;
        repeateAction = act;
        Name = string.IsNullOrEmpty(name) ? GetType().Name : name;
    }

    public string Name { get; }

    public bool IsFinished => maxRound >= 1 ? curRound >= maxRound : isFinished;

    public void Cancel()
    {
        // The flag ends an endless repeat and also stops the loop in Tick when the function itself
        // cancels.
        isFinished = true;
        curRound = maxRound;
        roundDelayMs = 0;
    }

    public void Reset()
    {
        isFinished = false;
        curRound = 0;
        roundDelayMs = 0;
    }

    public int Tick(int deltaMs)
    {
        if (IsFinished)
        {
            return deltaMs;
        }

        int acc = roundDelayMs + deltaMs;
        roundDelayMs = acc;
        if (acc < periodMs)
        {
            return 0;
        }

        int rounds = acc / periodMs;
        if (maxRound >= 1)
        {
            // With period 100, maxRound 3 and 50 ms kept, a tick of 400 makes 450: four periods
            // fit, three are called and 150 is returned.
            rounds = Math.Min(rounds, maxRound - curRound);
        }

        Args.Verify(rounds > 0);
        curRound += rounds;

        // Only Cancel sets the flag, and the function may call it.
        int called = 0;
        while (called < rounds && !isFinished)
        {
            called++;
            repeateAction();
        }

        // Counts the calls really made: of 350 ms at period 100, a cancel in the first call leaves
        // 250.
        int left = acc - (called * periodMs);
        if (IsFinished)
        {
            roundDelayMs = 0;
            return left;
        }

        roundDelayMs = left;
        return 0;
    }

    public string DbgInfo() =>
        $"[name:{Name} finished:{IsFinished} round:{curRound}/{maxRound} period:{periodMs}]";
}
