namespace zorv.ioc;

/// <summary>What the builder knows of one bean.</summary>
public class BeanDefinition
{
    /// <summary>None until the bean is made.</summary>
    public object? ins;
    public required string name;

    /// <summary>Makes the bean; not needed when <see cref="ins"/> is given.</summary>
    public Func<object?>? newins;
    public required Type type;
    public bool valueInjected;
    public bool hasArrayMember;
    public ICondition? condition;

    public List<ValueDefintion> autoWireValues = [];
    public List<AutoWireDefition> autoWireMembers = [];

    /// <summary>The beans that a configuration class makes.</summary>
    public List<BeanDefinition> configurationBeans = [];
}
