using System.Reflection;
using System.Runtime.CompilerServices;
using zorv.utils;

namespace zorv.codec;

/// <summary>
/// Makes schemas for generated message classes. The ids come from an enumeration with one member for each class,
/// named E and the class.
/// </summary>
public static class CodegenProtoSchemaBuild
{
    public static void CodegenSchemaBuild(ProtoSchemaGroup group, string pkg, Type enumIds)
    {
        Args.Verify(enumIds.IsEnum, "param error");

        // What a compiler adds has the same names in every class.
        var types = GetCodegenPkgTypes(pkg)
            .Where(type => !type.IsDefined(typeof(CompilerGeneratedAttribute)))
            .ToDictionary(type => type.Name);
        foreach (FieldInfo member in enumIds.GetFields(BindingFlags.Public | BindingFlags.Static))
        {
            Args.Verify(
                member.Name.StartsWith('E'), $"enum id format error {enumIds.FullName}.{member.Name}");
            string name = member.Name[1..];
            if (!types.TryGetValue(name, out Type? type))
            {
                throw new Exception($"proto missing type define: {name}");
            }

            group.AddSchema(MakeProtoSchema(Convert.ToInt32(member.GetRawConstantValue()), name, type));
        }
    }

    public static IProtoSchema MakeProtoSchema(int num, string name, Type type)
    {
        MethodCaller read = FindMethod(type, "DeserializeFrom", [typeof(Stream)], returnsValue: true, name);
        MethodCaller write = FindMethod(type, "Serialize", [typeof(Stream), type], returnsValue: false, name);
        return new CodegenSchema(
            num, type, (obj, stream) => Call(write, stream, obj), stream => Call(read, stream)!, null);
    }

    /// <summary>The types of all loaded modules whose namespace begins with the package's name.</summary>
    public static Type[] GetCodegenPkgTypes(string pkg) =>
        [.. AppDomain.CurrentDomain.GetAssemblies().SelectMany(module => Scanner.GetPackageTypes(module, pkg))];

    private static MethodCaller FindMethod(Type type, string method, Type[] parameters, bool returnsValue, string name)
    {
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
