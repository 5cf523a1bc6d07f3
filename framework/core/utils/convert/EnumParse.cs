/*
 * Maps names and numbers to boxed enumeration values. The tables start empty and EnumUtils fills
 * them; both lookups give null for an unknown name or number.
 */
namespace zorv.utils;

/// <summary>The names and numbers of one enumeration, in declaration order.</summary>
public class EnumParse(Type enumType)
{
    public Type EnumType { get; internal set; } = enumType;

    public string[] Names { get; internal set; } = [];

    public int[] Numbers { get; internal set; } = [];

    public Dictionary<string, object> StrValues { get; } = [];

    public Dictionary<int, object> IntValues { get; } = [];

    public object? GetEnum(string name) => StrValues.GetValueOrDefault(name);

    public object? GetEnum(int num) => IntValues.GetValueOrDefault(num);
}
