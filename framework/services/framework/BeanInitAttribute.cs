namespace zorv.framework;

/// <summary>Makes a bean's method a step of starting up. Lower priorities come first.</summary>
[AttributeUsage(AttributeTargets.Method)]
public class BeanInitAttribute(int priority = BeanInitAttribute.ORDER_START) : Attribute
{
    public const int ORDER_SYSTEM = 100;

    /// <summary>The level of <see cref="IInitializer"/>.</summary>
    public const int ORDER_INIT = 1000;

    /// <summary>The level of <see cref="IStartable"/>.</summary>
    public const int ORDER_START = 100000;

    public int Priority { get; } = priority;
}
