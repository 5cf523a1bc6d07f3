namespace zorv.ioc;

/// <summary>
/// A public or protected virtual method of a configuration class that makes a bean. Without a name the method's own is taken.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public class BeanAttribute(string? name = null) : Attribute
{
    public string? Name { get; set; } = name;
}
