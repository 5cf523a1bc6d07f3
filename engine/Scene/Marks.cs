namespace Engine;

/// <summary>Where a component's frame steps stand among the others: lower runs earlier, 0 is usual.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ExecutionOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}

/// <summary>A component that must stand on the same object; it is added along when missing.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class RequiresAttribute(Type component) : Attribute
{
    public Type Component { get; } = component;
}

/// <summary>An object can carry at most one component of this type.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class AtMostOneAttribute : Attribute;
