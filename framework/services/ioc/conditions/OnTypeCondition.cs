namespace zorv.ioc;

/// <summary>Holds when a bean of that type has been made.</summary>
public class OnTypeCondition(Type value, AutowiredScope scope) : ICondition
{
    public bool CheckOk(IBeanBuildEnvironment env) => env.HasBean(value, scope);
}
