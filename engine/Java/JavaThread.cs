using System.Collections.Concurrent;

namespace Engine.Java;

/// <summary>
/// A thread of Java's side: runs posted calls one at a time, in their order. A call's fault is logged and ends only that
/// call.
/// </summary>
public sealed class JavaThread
{
    private readonly BlockingCollection<Action> m_Calls = [];

    public JavaThread(string name) => new Thread(Run) { Name = name, IsBackground = true }.Start();

    public void Post(Action call) => m_Calls.Add(call);

    private void Run()
    {
        foreach (Action call in m_Calls.GetConsumingEnumerable())
        {
            try
            {
                call();
            }
            catch (Exception e)
            {
                EngineConsole.Exception(e);
            }
        }
    }
}
