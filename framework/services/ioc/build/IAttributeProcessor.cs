namespace zorv.ioc;

/// <summary>Handles one kind of mark on a bean that is being built.</summary>
public interface IAttributeProcessor
{
    /// <returns>Whether the bean has all it needs of this kind.</returns>
    bool Process(IBeanBuildEnvironment env, BeanDefinition beanCfg);
}
