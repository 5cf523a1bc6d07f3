/*
 * Drives the children in Actions by index: Tick gives the current child the time, moves on when it
 * has finished and passes the rest to the next, all within one tick. It returns 0 while a child
 * still needs time, and the remainder once the index reaches the end of the list. Cancel and Reset
 * reach all children and move the index, and the canceled flag tells Tick that a child's call did
 * so.
 */
namespace zorv.action;

/// <summary>Runs actions one after the other; the time that one leaves over flows into the next.</summary>
public class SequenceAction : IAction
{
    public int curActionIdx;

    private static int uuidgen;

    private readonly List<int> DbgTickData = [];
    private bool canceled;

    public SequenceAction(string name = "") => Name = string.IsNullOrEmpty(name) ? GetType().Name : name;

    public int UUID { get; } = Interlocked.Increment(ref uuidgen);

    public string Name { get; }

    public List<IAction> Actions { get; } = [];

    /// <summary>When set, its answer is recorded at each tick.</summary>
    public Func<int>? DbgTickDataFunc { get; set; }

    /// <summary>
    /// An empty sequence is finished from the start, and adding a child to a finished one gives it
    /// work again.
    /// </summary>
    public bool IsFinished => curActionIdx >= Actions.Count;

    public void Cancel()
    {
        for (int i = 0; i < Actions.Count; i++)
        {
            Actions[i].Cancel();
        }

        curActionIdx = Actions.Count;
        canceled = true;
    }

    public void Reset()
    {
        for (int i = 0; i < Actions.Count; i++)
        {
            Actions[i].Reset();
        }

        curActionIdx = 0;
        canceled = false;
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
            canceled = false;
            if (!action.IsFinished)
            {
                // With delays of 30 and 50, a tick of 40 ends the first, and the second gets the
                // remaining 10.
                deltaMs = action.Tick(deltaMs);
                if (!action.IsFinished)
                {
                    return 0;
                }
            }

            // A child that cancels the sequence has moved it on already.
            if (!canceled)
            {
                // After a cancel the index already equals Actions.Count; one more step would skip
                // a child added later.
                curActionIdx++;
            }
        }

        return deltaMs;
    }

    public string DbgInfo() =>
        $"[name:{Name} finished:{IsFinished} curIdx:{curActionIdx}"
        + string.Concat(Actions.Select(action => " subact:" + action.DbgInfo())) + "]";
}
