using System.Collections.Concurrent;
using System.Reflection;

namespace Engine.Java;

/// <summary>
/// The Java classes that the app can reach. There is no Java on a desktop: managed types play the classes, and a call
/// finds the public member of the same name that takes such arguments.
/// </summary>
public static class JavaClasses
{
    private const BindingFlags Members = BindingFlags.Public | BindingFlags.Static | BindingFlags.Instance | BindingFlags.FlattenHierarchy;

    private static readonly ConcurrentDictionary<string, Type> s_StandIns = new()
    {
        ["engine.player.JavaPlayer"] = typeof(JavaPlayer),
        ["java.util.HashMap"] = typeof(HashMap),
    };

    /// <summary>Replaces any type that was registered for this class before.</summary>
    public static void Register(string className, Type standIn) => s_StandIns[className] = standIn;

    internal static Type Find(string className) =>
        s_StandIns.TryGetValue(className, out Type? type)
            ? type
            : throw new JavaException($"Nothing plays the Java class \"{className}\".");

    internal static object Create(string className, object?[] arguments)
    {
        Type type = Find(className);
        object?[] plain = Unwrap(arguments);
        ConstructorInfo constructor = type.GetConstructors().FirstOrDefault(c => Accepts(c, plain))
            ?? throw new JavaException($"{className} has no constructor for ({Describe(plain)}).");
        return constructor.Invoke(BindingFlags.DoNotWrapExceptions, null, plain, null);
    }

    internal static T Call<T>(Type type, object? target, string method, object?[] arguments)
    {
        object?[] plain = Unwrap(arguments);
        MethodInfo found = type.GetMethods(Members)
            .FirstOrDefault(m => m.Name == method && m.IsStatic == (target == null) && Accepts(m, plain))
            ?? throw new JavaException($"{type.Name} has no {(target == null ? "static " : "")}method {method}({Describe(plain)}).");
        return Wrap<T>(found.Invoke(target, BindingFlags.DoNotWrapExceptions, null, plain, null));
    }

    internal static T GetStatic<T>(Type type, string field) => Wrap<T>(type.GetField(field, Members) is { IsStatic: true } found
        ? found.GetValue(null)
        : throw new JavaException($"{type.Name} has no static field {field}."));

    // Stand-ins get the real objects; the app only sees handles to them.
    private static object?[] Unwrap(object?[] arguments) => Array.ConvertAll(arguments, a => a is JavaObject handle ? handle.StandIn : a);

    private static T Wrap<T>(object? value) => (T)(typeof(T) == typeof(JavaObject) && value != null ? new JavaObject(value) : value)!;

    private static bool Accepts(MethodBase method, object?[] arguments)
    {
        ParameterInfo[] parameters = method.GetParameters();
        return parameters.Length == arguments.Length && parameters.Zip(arguments).All(static pair =>
            pair.Second == null ? !pair.First.ParameterType.IsValueType : pair.First.ParameterType.IsInstanceOfType(pair.Second));
    }

    private static string Describe(object?[] arguments) => string.Join(", ", arguments.Select(a => a?.GetType().Name ?? "null"));
}
