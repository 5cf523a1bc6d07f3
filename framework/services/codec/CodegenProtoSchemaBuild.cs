/*
 * Fills a ProtoSchemaGroup with schemas for the members of an id enumeration. CodegenSchemaBuild
 * indexes the package's types by simple name, then looks up each member's name without its E.
 * MakeProtoSchema binds the static DeserializeFrom and Serialize methods of the class it finds,
 * and the schema's delegates invoke them through Call with a pooled argument array. Only
 * assemblies that are already loaded are searched, so those with the message classes must be
 * loaded first.
 */
using System.Reflection;
using System.Runtime.CompilerServices;
using zorv.log;
using zorv.utils;

namespace zorv.codec;

/// <summary>
/// Makes schemas for generated message classes. The ids come from an enumeration with one member for each class,
/// named E and the class.
/// </summary>
public static class CodegenProtoSchemaBuild
{
    private static readonly FieldLogger log = FieldLogger.Guarded("CodegenProtoSchemaBuild");

    /// <summary>
    /// Schemas are added one by one, so an exception midway leaves the earlier ones in the group.
    /// </summary>
    public static void CodegenSchemaBuild(ProtoSchemaGroup group, string pkg, Type enumIds)
    {
        Args.Verify(enumIds.IsEnum, "param error");

        (Dictionary<string, Type> types, HashSet<string> skipped) = FindTypesByName(pkg);
        foreach (FieldInfo member in enumIds.GetFields(BindingFlags.Public | BindingFlags.Static))
        {
            Args.Verify(
                member.Name.StartsWith('E'), $"enum id format error {enumIds.FullName}.{member.Name}");
            string name = member.Name[1..];
            if (types.TryGetValue(name, out Type? type))
            {
                // A member ELogin = 7 gives class Login the id 7. AddSchema throws on an id below
                // 1 or one already taken.
                group.AddSchema(MakeProtoSchema(Convert.ToInt32(member.GetRawConstantValue()), name, type));
            }
            else if (!skipped.Contains(name))
            {
                // A type that was skipped for its attributes gets no schema and no error here;
                // only a name that was not found at all stops the build.
                throw new Exception($"proto missing type define: {name}");
            }
        }
    }

    public static IProtoSchema MakeProtoSchema(int num, string name, Type type)
    {
        MethodCaller read = FindMethod(type, "DeserializeFrom", [typeof(Stream)], returnsValue: true, name);
        MethodCaller write = FindMethod(type, "Serialize", [typeof(Stream), type], returnsValue: false, name);
        // The schema's delegate takes the object first, but the generated Serialize takes the
        // stream first, so the arguments are swapped.
        return new CodegenSchema(
            num, type, (obj, stream) => Call(write, stream, obj), stream => Call(read, stream)!, null);
    }

    /// <summary>The types of all loaded modules whose namespace begins with the package's name.</summary>
    public static Type[] GetCodegenPkgTypes(string pkg) =>
        [.. AppDomain.CurrentDomain.GetAssemblies().SelectMany(module => Scanner.GetPackageTypes(module, pkg))];

    private static (Dictionary<string, Type> Types, HashSet<string> Skipped) FindTypesByName(string pkg)
    {
        Dictionary<string, Type> types = [];
        HashSet<string> skipped = [];
        foreach (Type type in GetCodegenPkgTypes(pkg))
        {
            try
            {
                // What a compiler adds has the same names in every class.
                if (!type.IsDefined(typeof(CompilerGeneratedAttribute)))
                {
                    // Add throws on a second type with the same simple name, even in another
                    // namespace below the package, and the filter below lets that exception
                    // through.
                    types.Add(type.Name, type);
                }
            }
            catch (Exception e) when (e is IOException or TypeLoadException or BadImageFormatException)
            {
                // Asking for one attribute loads the assemblies of all the class's attributes.
                log.Warn().With("type", type.FullName).With(e).Log("type skipped, its attributes can't be loaded");
                skipped.Add(type.Name);
            }
        }

        return (types, skipped);
    }

    private static MethodCaller FindMethod(Type type, string method, Type[] parameters, bool returnsValue, string name)
    {
        // The exact parameter types pick the overload; the return type is checked afterwards
        // because reflection doesn't select by it.
        MethodInfo? found = type.GetMethod(method, BindingFlags.Public | BindingFlags.Static, parameters);
        return found is not null && found.ReturnType != typeof(void) == returnsValue
            ? new MethodCaller(found)
            : throw new Exception($"proto missing deserialize method: {name}");
    }

    private static object? Call(MethodCaller method, params ReadOnlySpan<object?> args)
    {
        object?[] borrowed = ObjArrayPoolIns<object?>.Malloc(args.Length);
        try
        {
            args.CopyTo(borrowed);
            return method.Call(borrowed);
        }
        finally
        {
            // Or the pool would keep the message alive.
            Array.Clear(borrowed);
            ObjArrayPoolIns<object?>.Free(borrowed);
        }
    }
}
