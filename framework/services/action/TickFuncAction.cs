namespace zorv.action;

/// <summary>Calls a function with each tick's milliseconds until it answers that it is done.</summary>
public class TickFuncAction : IAction
{
    private readonly Func<int, bool> func;

    public TickFuncAction(Func<int, bool> func, string name = "")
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
        // The function may cancel the action and still answer false.
        if (!IsFinished && func(deltaMs))
        {
            IsFinished = true;
        }

        return IsFinished ? deltaMs : 0;
    }

    public string DbgInfo() => $"[name:{Name} finished:{IsFinished}]";
}
