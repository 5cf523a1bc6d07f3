namespace zorv.action;

/// <summary>Runs actions side by side, each with the whole tick, and finishes with the last of them.</summary>
public class SpawnAction : IAction
{
    public SpawnAction(params IAction[] acts) => Actions.AddRange(acts);

    public SpawnAction(string name = "") => Name = string.IsNullOrEmpty(name) ? GetType().Name : name;

    public string? Name { get; }

    public bool IsFinished { get; private set; }

    public List<IAction> Actions { get; } = [];

    public void Cancel()
    {
        foreach (IAction action in Actions)
        {
            action.Cancel();
        }

        IsFinished = true;
    }

    public void Reset()
    {
        foreach (IAction action in Actions)
        {
            action.Reset();
        }

        IsFinished = false;
    }

    public int Tick(int deltaMs)
    {
        if (IsFinished)
        {
            return deltaMs;
        }

        int left = deltaMs;
        bool all = true;
        foreach (IAction action in Actions)
        {
            int unused = action.Tick(deltaMs);
            all &= action.IsFinished;
            left = Math.Min(left, action.IsFinished ? unused : 0);
        }

        IsFinished = all;
        return left;
    }

    public string DbgInfo() =>
        $"[name:{Name} finished:{IsFinished}"
        + string.Concat(Actions.Select(action => " subact:" + action.DbgInfo())) + "]";
}
