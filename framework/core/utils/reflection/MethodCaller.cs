using System.Reflection;

namespace zorv.utils;

/// <summary>A prepared method bound to its target.</summary>
public class MethodCaller(object? ins, MethodInfo method)
{
    /// <summary>The target; null for a static method.</summary>
    public object? Ins = ins;

    public FastMethodInfo Dgate = new(method);

    public MethodCaller(MethodInfo method)
        : this(null, method)
    {
    }

    public MethodInfo Method { get; private set; } = method;

    public object? Call(params object?[] args) => Dgate.Delegate(Ins, args);

    /// <summary>Calls through reflection: slower, but with its checks, and errors come wrapped.</summary>
    public object? CallDirect(params object?[] args) => Method.Invoke(Ins, args);
}
