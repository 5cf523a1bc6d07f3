using System.Reflection;
using zorv.log;

namespace zorv.utils;

/// <summary>Lists the members of a class with those of its bases, most derived class first, and the types of a module.</summary>
public static class Scanner
{
    private const int MaxLevels = 32;

    private const BindingFlags DeclaredMembers =
        BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    private static readonly FieldLogger log = FieldLogger.Guarded("Scanner");

    public static MethodInfo[] GetAllMethods<T>() => GetAllMethods(typeof(T));

    public static MethodInfo[] GetAllMethods(Type? tp) => GetAll(tp, type => type.GetMethods(DeclaredMembers));

    public static FieldInfo[] GetAllFields<T>() => GetAllFields(typeof(T));

    public static FieldInfo[] GetAllFields(Type? tp) => GetAll(tp, type => type.GetFields(DeclaredMembers));

    public static PropertyInfo[] GetAllProperties<T>() => GetAllProperties(typeof(T));

    public static PropertyInfo[] GetAllProperties(Type? tp) =>
        GetAll(tp, type => type.GetProperties(DeclaredMembers));

    public static List<Type> GetPackageTypes(Assembly asm, string pkg) => GetPackageTypes(asm, [pkg]);

    /// <summary>The types whose namespace begins with one of the texts; an empty text fits every namespace.</summary>
    public static List<Type> GetPackageTypes(Assembly asm, string[] pkgs)
    {
        Args.Verify(pkgs is not null, "param error");
        return GetLoadableTypes(asm).Where(type => IsInPackage(type, pkgs)).ToList();
    }

    private static T[] GetAll<T>(Type? tp, Func<Type, T[]> getDeclared)
    {
        var members = new List<T>();
        for (int level = 0; tp is not null && tp != typeof(object); level++, tp = tp.BaseType)
        {
            if (level == MaxLevels)
            {
                throw new Exception("too many perent level");
            }

            members.AddRange(getDeclared(tp));
        }

        return [.. members];
    }

    private static bool IsInPackage(Type type, string[] pkgs) =>
        GetNamespace(type) is { } name
        && pkgs.Any(pkg => string.IsNullOrEmpty(pkg) || name.StartsWith(pkg, StringComparison.Ordinal));

    private static string? GetNamespace(Type type)
    {
        try
        {
            return type.Namespace;
        }
        catch (Exception e)
        {
            // A nested type loads by itself, but its namespace is that of the class around it, which may not.
            log.Warn().With("assembly", type.Assembly.FullName).With(e).Log("type skipped, its outer class can't be loaded");
            return null;
        }
    }

    private static IEnumerable<Type> GetLoadableTypes(Assembly asm)
    {
        try
        {
            return asm.GetTypes();
        }
        catch (Exception e)
        {
            // One type with a missing dependency must not hide the others.
            log.Warn().With("assembly", asm?.FullName).With(e).Log("types can't be loaded");
            return (e as ReflectionTypeLoadException)?.Types.OfType<Type>() ?? [];
        }
    }
}
