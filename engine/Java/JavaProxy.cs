namespace Engine.Java;

/// <summary>Implements a Java interface for Java's side to call: the interface's methods are public methods of the same names.</summary>
public abstract class JavaProxy(string javaInterface)
{
    /// <summary>No effect: the proxy's methods are found by their names alone.</summary>
    public string JavaInterface { get; } = javaInterface;

    /// <summary>A call from Java's side, on the thread that makes it.</summary>
    public void Invoke(string method, params object?[] arguments) => JavaClasses.Call<object?>(GetType(), this, method, arguments);
}

/// <summary>A <c>java.lang.Runnable</c>.</summary>
public sealed class JavaRunnable(Action action) : JavaProxy("java.lang.Runnable")
{
    public void run() => action();
}
