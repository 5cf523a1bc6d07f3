namespace zorv.ioc;

/// <summary>A class whose <see cref="BeanAttribute"/> methods make further beans.</summary>
[AttributeUsage(AttributeTargets.Class)]
public class ConfigurationAttribute : ComponentAttribute;
