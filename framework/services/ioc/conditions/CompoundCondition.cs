namespace zorv.ioc;

/// <summary>Holds when all its conditions hold.</summary>
public class CompoundCondition(params ICondition[] conditions) : ICondition
{
    private readonly List<ICondition> conditions = [.. conditions];

    public void AddCondition(ICondition condition) => conditions.Add(condition);

    public bool CheckOk(IBeanBuildEnvironment env) => conditions.TrueForAll(condition => condition.CheckOk(env));
}
