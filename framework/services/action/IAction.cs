namespace zorv.action;

/// <summary>A piece of timed behaviour that its owner drives by ticks.</summary>
public interface IAction
{
    string? Name { get; }

    bool IsFinished { get; }

    /// <summary>Finishes the action at once.</summary>
    void Cancel();

    /// <summary>Returns the action to its start, so that it can run again.</summary>
    void Reset();

    /// <returns>The milliseconds that the action did not need: all of them once it has finished.</returns>
    int Tick(int deltaMs);

    string DbgInfo();
}
