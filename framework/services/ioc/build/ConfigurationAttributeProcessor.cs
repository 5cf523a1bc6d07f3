namespace zorv.ioc;

/// <summary>Registers the beans that a configuration class makes.</summary>
public class ConfigurationAttributeProcessor : IAttributeProcessor
{
    public bool Process(IBeanBuildEnvironment env, BeanDefinition beanCfg)
    {
        foreach (BeanDefinition bean in beanCfg.configurationBeans)
        {
            env.RegisterBean(bean);
        }

        return true;
    }
}
