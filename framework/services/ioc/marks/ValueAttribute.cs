namespace zorv.ioc;

/// <summary>A member that receives a configuration value: "${key}", or "${key:default}".</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public class ValueAttribute(string cfg) : Attribute
{
    public string Cfg { get; set; } = cfg;

    public AutowiredScope Scope { get; set; }
}
