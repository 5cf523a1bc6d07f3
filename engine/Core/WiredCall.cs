using System.Reflection;

namespace Engine;

/// <summary>
/// A listener wired in a scene file: a public method of a component or scene object, with a text of its own or the event's argument.
/// </summary>
[Storable]
public sealed class WiredCall
{
    [Stored("target")]
    private EngineObject? m_Target;

    [Stored("method")]
    private string m_Method = "";

    [Stored("argument")]
    private string? m_Argument;

    /// <exception cref="MissingMethodException">An event with such an argument has nothing to call.</exception>
    internal MethodInfo FindMethod(Type? eventArgument) => m_Target == null
        ? throw new MissingMethodException($"The call of \"{m_Method}\" has no target.")
        : NamedMethod.Find(m_Target, m_Method, m_Argument?.GetType() ?? eventArgument)
            ?? throw new MissingMethodException($"{m_Target} has no method \"{m_Method}\" that this event could call.");

    internal void Invoke(Type? argumentType, object? argument)
    {
        if (m_Target.IsAlive())
        {
            NamedMethod.Call(FindMethod(argumentType), m_Target, m_Argument ?? argument);
        }
    }
}
