using zorv.utils;

namespace zorv.action;

/// <summary>Runs an action a number of times, or without end when that number is below 1.</summary>
public class RepeatAction : IAction
{
    // Without a bound, an endless repeat of something that takes no time would never return.
    private const int MaxRoundsPerTick = 16;

    private readonly IAction repeateAction;
    private readonly int maxRound;
    private int curRound;
    private bool isFinished;

    public RepeatAction(int maxRound, IAction act, string name = "")
    {
        Args.Verify(act is not null);
        this.maxRound = maxRound;
        repeateAction = act;
        Name = string.IsNullOrEmpty(name) ? GetType().Name : name;
    }

    public string Name { get; }

    public bool IsFinished => maxRound >= 1 ? curRound >= maxRound : isFinished;

    public void Cancel()
    {
        isFinished = true;
        curRound = maxRound;
        repeateAction.Cancel();
    }

    public void Reset()
    {
        isFinished = false;
        curRound = 0;
        repeateAction.Reset();
    }

    public int Tick(int deltaMs)
    {
        if (IsFinished)
        {
            return deltaMs;
        }

        for (int i = 0; i < MaxRoundsPerTick; i++)
        {
            deltaMs = repeateAction.Tick(deltaMs);
            if (!repeateAction.IsFinished)
            {
                return 0;
            }

            curRound++;
            if (IsFinished)
            {
                return deltaMs;
            }

            repeateAction.Reset();
        }

        return deltaMs;
    }

    public string DbgInfo() =>
        $"[name:{Name} finished:{IsFinished} round:{curRound}/{maxRound} act:{repeateAction.DbgInfo()}]";
}
