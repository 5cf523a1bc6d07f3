using System.Collections;
using System.Globalization;
using System.Reflection;

namespace zorv.utils;

/// <summary>
/// Reads base types, enumerations by member name, and arrays, lists, sets and dictionaries of them. Each nesting
/// level splits the text at its own character; texts are never trimmed.
/// </summary>
public class ValueConvertDefault : IValueConvert
{
    private readonly Dictionary<Type, IValueConvert> customValueConvert = [];

    /// <summary>The separators by depth. A dictionary takes two: between its entries, and between key and value.</summary>
    public string SplitChars { get; set; } = ",|/#-";

    /// <summary>Registers a converter for exactly this type, wherever it occurs.</summary>
    public void SetValueConvert(Type t, IValueConvert convert) => customValueConvert.Add(t, convert);

    public object? ToValue(Type t, string? str) => ToValue(t, str, 0);

    public object? ToValue(Type t, string? str, int depth)
    {
        if (customValueConvert.TryGetValue(t, out IValueConvert? convert))
        {
            return convert.ToValue(t, str);
        }

        if (t.IsEnum)
        {
            return ToEnum(t, str);
        }

        if (Primitive.IsPrimitive(t))
        {
            return Convert.ChangeType(str, t, CultureInfo.InvariantCulture);
        }

        if (t.IsArray)
        {
            return ToList(t, t.GetElementType()!, Split(str, depth), depth);
        }

        if (t.IsGenericType)
        {
            return ToGeneric(t, str, depth);
        }

        throw NotSupported(t);
    }

    private static object? ToEnum(Type t, string? str)
    {
        FieldInfo? member = str is null ? null : t.GetField(str, BindingFlags.Public | BindingFlags.Static);
        return member is null ? throw new Exception($"unknwon enum {t.FullName}.{str}") : member.GetValue(null);
    }

    private static Exception NotSupported(Type t) => new($"ToValue not support type [{t.Name}]");

    private object ToGeneric(Type t, string? str, int depth)
    {
        // An empty text is an empty collection, though an array with one element.
        string[] parts = Split(str, depth);
        if (str!.Length == 0)
        {
            parts = [];
        }

        Type definition = t.GetGenericTypeDefinition();
        Type[] types = t.GetGenericArguments();
        if (definition == typeof(List<>))
        {
            return ToList(t, types[0], parts, depth);
        }

        if (definition == typeof(HashSet<>))
        {
            return ToSet(t, types[0], parts, depth);
        }

        if (definition == typeof(Dictionary<,>))
        {
            return ToDictionary(t, types[0], types[1], parts, depth);
        }

        throw NotSupported(t);
    }

    private object ToList(Type t, Type elementType, string[] parts, int depth)
    {
        IListValue list = ListValueMaker.Make(t)!;
        object ins = list.NewIns(parts.Length);
        for (int i = 0; i < parts.Length; i++)
        {
            list[i] = ToValue(elementType, parts[i], depth + 1);
        }

        return ins;
    }

    private object ToSet(Type t, Type elementType, string[] parts, int depth)
    {
        ISetValue set = SetValueMaker.Make(t)!;
        object ins = set.NewIns();
        foreach (string part in parts)
        {
            set.Add(ToValue(elementType, part, depth + 1));
        }

        return ins;
    }

    private object ToDictionary(Type t, Type keyType, Type valueType, string[] entries, int depth)
    {
        char pairGap = GetSplitChar(depth + 1);
        var dictionary = (IDictionary)Activator.CreateInstance(t)!;
        foreach (string entry in entries)
        {
            string[] pair = entry.Split(pairGap);
            Args.Verify(pair.Length == 2 && pair[0].Length > 0 && pair[1].Length > 0);
            dictionary.Add(ToValue(keyType, pair[0], depth + 2)!, ToValue(valueType, pair[1], depth + 2));
        }

        return dictionary;
    }

    private string[] Split(string? str, int depth) => str!.Split(GetSplitChar(depth));

    private char GetSplitChar(int depth) =>
        depth < SplitChars.Length ? SplitChars[depth] : throw new Exception("value split nested too deeply");
}
