namespace zorv.action;

/// <summary>Runs actions one after the other; the time that one leaves over flows into the next.</summary>
public class SequenceAction : IAction
{
    public int curActionIdx;

    private static int uuidgen;

    private readonly List<int> DbgTickData = [];

    public SequenceAction(string name = "") => Name = string.IsNullOrEmpty(name) ? GetType().Name : name;

    public int UUID { get; } = Interlocked.Increment(ref uuidgen);

    public string Name { get; }

    public List<IAction> Actions { get; } = [];

    /// <summary>When set, its answer is recorded at each tick.</summary>
    public Func<int>? DbgTickDataFunc { get; set; }

    public bool IsFinished => curActionIdx >= Actions.Count;

    public void Cancel()
    {
        foreach (IAction action in Actions)
        {
            action.Cancel();
        }

        curActionIdx = Actions.Count;
    }

    public void Reset()
    {
        foreach (IAction action in Actions)
        {
            action.Reset();
        }

        curActionIdx = 0;
    }

    public int Tick(int deltaMs)
    {
        if (IsFinished)
        {
            return deltaMs;
        }

        if (DbgTickDataFunc is not null)
        {
            DbgTickData.Add(DbgTickDataFunc());
        }

        while (!IsFinished)
        {
            IAction action = Actions[curActionIdx];
            if (!action.IsFinished)
            {
                deltaMs = action.Tick(deltaMs);
                if (!action.IsFinished)
                {
                    return 0;
                }
            }

            curActionIdx++;
        }

        return deltaMs;
    }

    public string DbgInfo() =>
        $"[name:{Name} finished:{IsFinished} curIdx:{curActionIdx}"
        + string.Concat(Actions.Select(action => " subact:" + action.DbgInfo())) + "]";
}
