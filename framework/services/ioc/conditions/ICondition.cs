namespace zorv.ioc;

public interface ICondition
{
    bool CheckOk(IBeanBuildEnvironment env);
}
