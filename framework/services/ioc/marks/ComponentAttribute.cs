namespace zorv.ioc;

/// <summary>A bean class that package scans find.</summary>
[AttributeUsage(AttributeTargets.Class)]
public class ComponentAttribute : Attribute;
