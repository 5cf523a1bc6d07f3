namespace Tavu;

/// <summary>A push handler with the type that it takes.</summary>
public abstract class PushHandler(Type parameterType)
{
    public Type ParameterType { get; } = parameterType;

    public abstract void Invoke(object value);
}

internal sealed class PushHandler<T>(Action<T>? function) : PushHandler(typeof(T))
{
    public Action<T>? Function { get; } = function;

    public override void Invoke(object value) => Function?.Invoke((T)value);
}
