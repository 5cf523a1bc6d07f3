using zorv.utils;

namespace zorv.ioc;

/// <summary>A member that receives a configuration value.</summary>
public class ValueDefintion
{
    private const string Start = "${";
    private const string End = "}";

    public required Type type;
    public required string key;
    public string? defval;
    public AutowiredScope scope;
    public required Action<object, string> inject;

    public static ValueDefintion MakeValueDefintion(
        ValueAttribute valueAttribute, Type type, Action<object, string> setter)
    {
        string cfg = valueAttribute.Cfg;
        Args.Verify(
            cfg.StartsWith(Start, StringComparison.Ordinal) && cfg.EndsWith(End, StringComparison.Ordinal),
            $"value attribute format error [{type.Name}.{cfg}]");
        string[] parts = cfg[Start.Length..^End.Length].Split(':', 2);
        return new ValueDefintion
        {
            type = type,
            key = parts[0],
            defval = parts.Length > 1 ? parts[1] : null,
            scope = valueAttribute.Scope,
            inject = setter,
        };
    }
}
