namespace zorv.ioc;

/// <summary>Holds when a bean of that name has been made.</summary>
public class OnNameCondition(string value, AutowiredScope scope) : ICondition
{
    public bool CheckOk(IBeanBuildEnvironment env) => env.HasBean(value, scope);
}
