using System.Reflection;

namespace Engine;

/// <summary>A public method that a file or a message names. It takes the one argument at hand, or none.</summary>
internal static class NamedMethod
{
    public static MethodInfo? Find(object target, string name, Type? argumentType)
    {
        MethodInfo[] named = [.. target.GetType().GetMethods().Where(m => m.Name == name)];
        return named.FirstOrDefault(m => m.GetParameters() is [var only] && only.ParameterType.IsAssignableFrom(argumentType))
            ?? named.FirstOrDefault(m => m.GetParameters().Length == 0);
    }

    public static void Call(MethodInfo method, object target, object? argument) =>
        method.Invoke(target, BindingFlags.DoNotWrapExceptions, null, method.GetParameters().Length == 0 ? [] : [argument], null);
}
