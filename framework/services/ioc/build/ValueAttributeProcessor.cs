namespace zorv.ioc;

/// <summary>Fills a bean's members with configuration values.</summary>
public class ValueAttributeProcessor : IAttributeProcessor
{
    public bool Process(IBeanBuildEnvironment env, BeanDefinition beanCfg)
    {
        foreach (ValueDefintion member in beanCfg.autoWireValues)
        {
            // The default stands in for a missing property only, not for an empty one.
            string value = env.GetProperty(member.key, member.scope) ?? member.defval
                ?? throw new Exception($"missing value properties [{beanCfg.name}.{member.key}]");
            member.inject(beanCfg.ins!, value);
        }

        beanCfg.valueInjected = true;
        return true;
    }
}
