/*
 * Resolves a type name from a file to a loaded type that fits a base type. Find asks its cache
 * first, then searches the engine and the assemblies that reference it, loading referenced ones on
 * the way. The name must match exactly one type; none or several is an error.
 */
using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.Loader;

namespace Engine;

/// <summary>Finds the types that files name, by simple or full name, in all code loaded so far.</summary>
internal static class TypeNames
{
    /// <summary>
    /// Holds successes only, so a name that failed is searched for again and can be found once more
    /// code is loaded.
    /// </summary>
    private static readonly ConcurrentDictionary<(string, Type), Type> s_Found = new();
    private static readonly ConcurrentDictionary<Assembly, bool> s_UsesEngine = new();

    public static Type Find(string name, Type baseType)
    {
        if (s_Found.TryGetValue((name, baseType), out Type? known))
        {
            return known;
        }

        Type[] matches = [.. from assembly in EngineAndItsUsers()
                             from type in LoadableTypes(assembly)
                             where (type.Name == name || type.FullName == name) && type.IsAssignableTo(baseType)
                             select type];
        return matches switch
        {
            [var only] => s_Found[(name, baseType)] = only,
            [] => throw new FormatException($"There is no type \"{name}\"."),
            _ => throw new FormatException(
                $"\"{name}\" may be {string.Join(" or ", matches.Select(m => m.FullName))}: give the full name."),
        };
    }

    private static List<Assembly> EngineAndItsUsers()
    {
        Assembly[] loaded = AppDomain.CurrentDomain.GetAssemblies();
        List<Assembly> users = [typeof(TypeNames).Assembly, .. loaded.Where(UsesEngine)];

        // The runtime loads an assembly only when code first uses it, and a file may name its types before.
        HashSet<string?> known = [.. loaded.Select(a => a.GetName().Name)];
        // The list grows while the loop runs, so references of newly found users are followed too.
        // Index 0 is the engine itself, whose own references needn't be searched.
        for (int i = 1; i < users.Count; i++)
        {
            // Add is false for a name already known, so each is loaded at most once and circular
            // references end.
            foreach (AssemblyName name in users[i].GetReferencedAssemblies().Where(r => known.Add(r.Name)))
            {
                Assembly reference = AssemblyLoadContext.GetLoadContext(users[i])!.LoadFromAssemblyName(name);
                if (UsesEngine(reference))
                {
                    users.Add(reference);
                }
            }
        }

        return users;
    }

    private static bool UsesEngine(Assembly assembly) => s_UsesEngine.GetOrAdd(assembly, static a =>
        !a.IsDynamic && a.GetReferencedAssemblies().Any(r => r.Name == typeof(TypeNames).Assembly.GetName().Name));

    private static IEnumerable<Type> LoadableTypes(Assembly assembly)
    {
        try
        {
            return assembly.GetTypes();
        }
        catch (ReflectionTypeLoadException e)
        {
            // Types has null in place of each type that couldn't be loaded; OfType drops those and
            // keeps the rest usable.
            return e.Types.OfType<Type>();
        }
    }
}
