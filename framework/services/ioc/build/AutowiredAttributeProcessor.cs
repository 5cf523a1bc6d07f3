namespace zorv.ioc;

/// <summary>Fills a bean's members with other beans, as far as they are there.</summary>
public class AutowiredAttributeProcessor : IAttributeProcessor
{
    public bool Process(IBeanBuildEnvironment env, BeanDefinition beanCfg)
    {
        bool complete = true;
        foreach (AutoWireDefition member in beanCfg.autoWireMembers)
        {
            if (member.autowireIns is not null)
            {
                continue;
            }

            member.autowireIns = Find(env, member);
            if (member.autowireIns is null)
            {
                complete = false;
                continue;
            }

            member.autoWireCall(beanCfg.ins!, member.autowireIns);
        }

        return complete;
    }

    private static object? Find(IBeanBuildEnvironment env, AutoWireDefition member)
    {
        if (member.name is not null)
        {
            return env.GetBean(member.name, member.scope);
        }

        object[] beans = env.GetBeans(member.type, member.scope);
        object found;
        if (member.array)
        {
            var array = Array.CreateInstance(member.type, beans.Length);
            beans.CopyTo(array, 0);
            found = array;
        }
        else if (beans.Length == 0)
        {
            return null;
        }
        else if (beans.Length > 1)
        {
            throw new Exception($"puzzle autowire {member.type.Name}, expect 1 but find {beans.Length}");
        }
        else
        {
            found = beans[0];
        }

        env.FrozenBean(member.type);
        return found;
    }
}
