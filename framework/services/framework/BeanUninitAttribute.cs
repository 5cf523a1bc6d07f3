namespace zorv.framework;

/// <summary>Makes a bean's method a step of shutting down. Higher priorities come first.</summary>
[AttributeUsage(AttributeTargets.Method)]
public class BeanUninitAttribute(int priority = BeanUninitAttribute.ORDER_START) : Attribute
{
    public const int ORDER_SYSTEM = BeanInitAttribute.ORDER_SYSTEM;

    /// <inheritdoc cref="BeanInitAttribute.ORDER_INIT"/>
    public const int ORDER_INIT = BeanInitAttribute.ORDER_INIT;

    /// <inheritdoc cref="BeanInitAttribute.ORDER_START"/>
    public const int ORDER_START = BeanInitAttribute.ORDER_START;

    public int Priority { get; } = priority;
}
