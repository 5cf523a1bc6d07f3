namespace Engine.Java;

/// <summary>A handle of a Java class, for its static members.</summary>
public sealed class JavaClass(string name)
{
    public string Name { get; } = name;

    public void CallStatic(string method, params object?[] arguments) => CallStatic<object?>(method, arguments);

    public T CallStatic<T>(string method, params object?[] arguments) =>
        JavaClasses.Call<T>(JavaClasses.Find(Name), null, method, arguments);

    public T GetStatic<T>(string field) => JavaClasses.GetStatic<T>(JavaClasses.Find(Name), field);
}
