using System.Reflection;

namespace Engine;

/// <summary>A listener wired in a scene file: a public method of a component or scene object, with a text of its own or the event's argument.</summary>
[Storable]
public sealed class WiredCall
{
    [Stored("target")]
    private EngineObject? m_Target;

    [Stored("method")]
    private string m_Method = "";

    [Stored("argument")]
    private string? m_Argument;

    internal void Invoke(object? eventArgument)
    {
        if (!m_Target.IsAlive())
        {
            return;
        }

        object? argument = m_Argument ?? eventArgument;
        MethodInfo[] candidates = [.. m_Target.GetType().GetMethods().Where(m => m.Name == m_Method)];
        MethodInfo? method = candidates.FirstOrDefault(m => m.GetParameters() is [var only] && only.ParameterType.IsInstanceOfType(argument))
            ?? candidates.FirstOrDefault(m => m.GetParameters().Length == 0)
            ?? throw new MissingMethodException($"{m_Target} has no method \"{m_Method}\" that this event could call.");
        method.Invoke(m_Target, BindingFlags.DoNotWrapExceptions, null, method.GetParameters().Length == 0 ? [] : [argument], null);
    }
}
