namespace zorv.ioc;

/// <summary>
/// A member that receives a bean: the one of that name, or else the one of the member's type. An array receives all
/// beans of its element type.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public class AutowiredAttribute : Attribute
{
    public string? Name { get; set; }

    public bool Required { get; set; } = true;

    public AutowiredScope Scope { get; set; }
}
