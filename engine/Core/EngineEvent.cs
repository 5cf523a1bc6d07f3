namespace Engine;

/// <summary>What events of every argument count share: listeners of code, and calls wired in a scene file.</summary>
public abstract class EngineEventBase
{
    [Stored("calls")]
    private List<WiredCall>? m_Calls;

    private Delegate[] m_Listeners = [];

    /// <summary>Whether anybody listens, so that a caller can save itself the work.</summary>
    public bool HasListeners => m_Listeners.Length > 0 || m_Calls is { Count: > 0 };

    /// <summary>Removes what code has added; calls wired in the scene stay.</summary>
    public void RemoveAllListeners() => m_Listeners = [];

    private protected void Add(Delegate listener) => m_Listeners = [.. m_Listeners, listener];

    private protected void Remove(Delegate listener) => m_Listeners = Array.FindAll(m_Listeners, l => !l.Equals(listener));

    /// <summary>The listeners as they are now: adding or removing some while the event is raised doesn't disturb it.</summary>
    private protected Delegate[] Listeners => m_Listeners;

    /// <summary>The type of argument that calls wired in a scene may take.</summary>
    private protected virtual Type? WiredArgument => null;

    /// <exception cref="MissingMethodException">A wired call has nothing to call.</exception>
    internal void CheckWiring() => m_Calls?.ForEach(call => call.FindMethod(WiredArgument));

    private protected void InvokeWired<T>(T argument)
    {
        if (m_Calls == null)
        {
            return;
        }

        foreach (WiredCall call in m_Calls)
        {
            LifeCycle.Guard((call, WiredArgument, argument), static c => c.call.Invoke(c.WiredArgument, c.argument));
        }
    }
}

[Storable]
public class EngineEvent : EngineEventBase
{
    public void AddListener(Action listener) => Add(listener);

    public void RemoveListener(Action listener) => Remove(listener);

    public void Invoke()
    {
        InvokeWired<object?>(null);
        foreach (Delegate listener in Listeners)
        {
            LifeCycle.Guard((Action)listener, static call => call());
        }
    }
}

[Storable]
public class EngineEvent<T> : EngineEventBase
{
    private protected override Type WiredArgument => typeof(T);

    public void AddListener(Action<T> listener) => Add(listener);

    public void RemoveListener(Action<T> listener) => Remove(listener);

    public void Invoke(T argument)
    {
        InvokeWired(argument);
        foreach (Delegate listener in Listeners)
        {
            LifeCycle.Guard(((Action<T>)listener, argument), static call => call.Item1(call.argument));
        }
    }
}

[Storable]
public class EngineEvent<T1, T2> : EngineEventBase
{
    public void AddListener(Action<T1, T2> listener) => Add(listener);

    public void RemoveListener(Action<T1, T2> listener) => Remove(listener);

    public void Invoke(T1 first, T2 second)
    {
        InvokeWired<object?>(null);
        foreach (Delegate listener in Listeners)
        {
            LifeCycle.Guard(((Action<T1, T2>)listener, first, second), static call => call.Item1(call.first, call.second));
        }
    }
}

[Storable]
public class EngineEvent<T1, T2, T3> : EngineEventBase
{
    public void AddListener(Action<T1, T2, T3> listener) => Add(listener);

    public void RemoveListener(Action<T1, T2, T3> listener) => Remove(listener);

    public void Invoke(T1 first, T2 second, T3 third)
    {
        InvokeWired<object?>(null);
        foreach (Delegate listener in Listeners)
        {
            LifeCycle.Guard(
                ((Action<T1, T2, T3>)listener, first, second, third),
                static call => call.Item1(call.first, call.second, call.third));
        }
    }
}
