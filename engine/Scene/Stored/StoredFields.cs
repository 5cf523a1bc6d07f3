using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>A plain field's value can be copied as it is: it holds nothing that cloning must duplicate or remap.</summary>
internal readonly record struct StoredField(string Name, FieldInfo Info, bool IsPlain);

/// <summary>The marked fields of a type, those of its base types first.</summary>
internal static class StoredFields
{
    private static readonly ConcurrentDictionary<Type, StoredField[]> s_ByType = new();

    public static StoredField[] Of(Type type) => s_ByType.GetOrAdd(type, Find);

    private static StoredField[] Find(Type type)
    {
        StoredField[] inherited = type.BaseType == null ? [] : Of(type.BaseType);
        const BindingFlags Declared = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        return [.. inherited, .. from field in type.GetFields(Declared)
                                 let mark = field.GetCustomAttribute<StoredAttribute>()
                                 where mark != null
                                 select new StoredField(mark.Name ?? field.Name, field, IsPlain(field.FieldType))];
    }

    private static bool IsPlain(Type type) =>
        type == typeof(string) || (type.IsValueType && !(Nullable.GetUnderlyingType(type) ?? type).IsDefined(typeof(StorableAttribute)));
}
