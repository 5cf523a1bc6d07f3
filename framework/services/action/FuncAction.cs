/*
 * Runs func on the first tick and hands back the whole deltaMs, so that a sequence can go on
 * within the same tick.
 */
namespace zorv.action;

/// <summary>Calls a function once, which takes no time.</summary>
public class FuncAction : IAction
{
    private readonly Action func;

    public FuncAction(Action func, string name = "")
    {
        this.func = func;
        Name = string.IsNullOrEmpty(name) ? GetType().Name : name;
    }

    public string Name { get; }

    public bool IsFinished { get; private set; }

    public void Cancel() => IsFinished = true;

    public void Reset() => IsFinished = false;

    public int Tick(int deltaMs)
    {
        if (!IsFinished)
        {
            func();
            // Set after the call: if func throws, the action stays unfinished and the next tick
            // calls it again.
            IsFinished = true;
        }

        return deltaMs;
    }

    public string DbgInfo() => $"[name:{Name} finished:{IsFinished}]";
}
