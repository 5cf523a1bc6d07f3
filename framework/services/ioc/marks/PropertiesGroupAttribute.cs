namespace zorv.ioc;

/// <summary>Names the configuration group of a member.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public class PropertiesGroupAttribute(string group) : Attribute
{
    public string Group { get; internal set; } = group;
}
