namespace zorv.ioc;

/// <summary>What conditions and processors see of a container that is being built.</summary>
public interface IBeanBuildEnvironment
{
    bool HasProperty(string key, AutowiredScope scope);

    string? GetProperty(string key, AutowiredScope scope);

    bool HasBean(string name, AutowiredScope scope);

    bool HasBean(Type type, AutowiredScope scope);

    /// <summary>The beans of a type made so far. No further bean of that type may come after this.</summary>
    object[] GetBeans(Type type, AutowiredScope scope);

    /// <summary>Refuses all later beans of the type, because somebody relies on those that are there.</summary>
    void FrozenBean(Type type);

    object? GetBean(string name, AutowiredScope scope);

    bool RegisterBean(BeanDefinition cfg);
}
