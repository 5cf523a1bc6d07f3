namespace zorv.ioc;

/// <summary>Holds when a property exists, whatever its value.</summary>
public class OnValueCondition(string value, AutowiredScope scope) : ICondition
{
    public bool CheckOk(IBeanBuildEnvironment env) => env.HasProperty(value, scope);
}
