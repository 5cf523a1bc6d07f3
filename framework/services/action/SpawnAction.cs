namespace zorv.action;

/// <summary>Runs actions side by side, each with the whole tick, and finishes with the last of them.</summary>
public class SpawnAction : IAction
{
    public SpawnAction(params IAction[] acts) => Actions.AddRange(acts);

    public SpawnAction(string name = "") => Name = string.IsNullOrEmpty(name) ? GetType().Name : name;

    public string? Name { get; }

    public bool IsFinished { get; private set; }

    /// <summary>May grow at any time; what a child adds begins with the next tick.</summary>
    public List<IAction> Actions { get; } = [];

    public void Cancel()
    {
        for (int i = 0; i < Actions.Count; i++)
        {
            Actions[i].Cancel();
        }

        IsFinished = true;
    }

    public void Reset()
    {
        for (int i = 0; i < Actions.Count; i++)
        {
            Actions[i].Reset();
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

        // Each child gets the whole tick: a timer that adds its successor would never let it end.
        int count = Actions.Count;
        for (int i = 0; i < Math.Min(count, Actions.Count) && !IsFinished; i++)
        {
            IAction action = Actions[i];
            left = Math.Min(left, action.Tick(deltaMs));
            all &= action.IsFinished;
        }

        // A child may have added another, or given an earlier one more to do.
        IsFinished |= all && Actions.TrueForAll(action => action.IsFinished);
        return IsFinished ? left : Math.Min(left, 0);
    }

    public string DbgInfo() =>
        $"[name:{Name} finished:{IsFinished}"
        + string.Concat(Actions.Select(action => " subact:" + action.DbgInfo())) + "]";
}
