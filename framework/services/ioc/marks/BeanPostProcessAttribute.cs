namespace zorv.ioc;

/// <summary>
/// A method that is called once after the build with an array of the container's beans of its parameter's element
/// type.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public class BeanPostProcessAttribute : Attribute
{
    /// <summary>Only beans whose class carries this mark are passed on.</summary>
    public Type? WithAttribute { get; set; }

    /// <summary>Without effect.</summary>
    public AutowiredScope Scope { get; set; }
}
