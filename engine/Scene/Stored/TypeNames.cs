using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>Finds the types that files name, by simple or full name, in all code loaded so far.</summary>
internal static class TypeNames
{
    private static readonly ConcurrentDictionary<(string, Type), Type> s_Found = new();

    public static Type Find(string name, Type baseType)
    {
        if (s_Found.TryGetValue((name, baseType), out Type? known))
        {
            return known;
        }

        string engine = typeof(TypeNames).Assembly.GetName().Name!;
        Type[] matches = [.. from assembly in AppDomain.CurrentDomain.GetAssemblies()
                             where !assembly.IsDynamic && (assembly == typeof(TypeNames).Assembly || assembly.GetReferencedAssemblies().Any(r => r.Name == engine))
                             from type in LoadableTypes(assembly)
                             where (type.Name == name || type.FullName == name) && type.IsAssignableTo(baseType)
                             select type];
        return matches switch
        {
            [var only] => s_Found[(name, baseType)] = only,
            [] => throw new FormatException($"There is no type \"{name}\"."),
            _ => throw new FormatException($"\"{name}\" may be {string.Join(" or ", matches.Select(m => m.FullName))}: give the full name."),
        };
    }

    private static IEnumerable<Type> LoadableTypes(Assembly assembly)
    {
        try
        {
            return assembly.GetTypes();
        }
        catch (ReflectionTypeLoadException e)
        {
            return e.Types.OfType<Type>();
        }
    }
}
