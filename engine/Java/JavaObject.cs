namespace Engine.Java;

/// <summary>A handle of a Java object.</summary>
public sealed class JavaObject
{
    public JavaObject(string className, params object?[] arguments) => StandIn = JavaClasses.Create(className, arguments);

    /// <summary>
    /// Wraps an existing object as it is; an argument typed as string binds to the class-name
    /// constructor instead.
    /// </summary>
    internal JavaObject(object standIn) => StandIn = standIn;

    internal object StandIn { get; }

    public void Call(string method, params object?[] arguments) => Call<object?>(method, arguments);

    /// <summary>
    /// The non-null target limits the search to instance methods; static ones go through JavaClass.
    /// </summary>
    public T Call<T>(string method, params object?[] arguments) => JavaClasses.Call<T>(StandIn.GetType(), StandIn, method, arguments);
}
