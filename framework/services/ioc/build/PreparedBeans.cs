using zorv.exception;

namespace zorv.ioc;

/// <summary>The beans made so far, by name and by type.</summary>
internal sealed class PreparedBeans(BeanContainer? parent)
{
    private readonly Dictionary<Type, PreparedBeanCtx> preparedBeans = [];
    private readonly Dictionary<string, BeanDefinition> namedBeans = [];

    /// <summary>Finds a bean by its name and its types from now on.</summary>
    public void Add(BeanDefinition bean)
    {
        if (bean.ins is null)
        {
            throw new ArgsException($"logic error, bean instance null [{bean.name}]");
        }

        if (parent?.HasBean(bean.name) == true)
        {
            throw new Exception($"duplicate bean in parent [{bean.name}]");
        }

        if (!namedBeans.TryAdd(bean.name, bean))
        {
            throw new Exception($"duplicate bean name {bean.name}");
        }

        foreach (Type type in BeanClass.Of(bean.type).IndexTypes)
        {
            PreparedBeanCtx entry = Entry(type);
            if (entry.IsFrozen)
            {
                throw new Exception($"conflict bean autowire [{bean.type.FullName}]");
            }

            entry.beans.Add(bean);
        }
    }

    public bool Has(string name) => namedBeans.ContainsKey(name);

    public bool Has(Type type) => preparedBeans.ContainsKey(type);

    public object? Get(string name) => namedBeans.GetValueOrDefault(name)?.ins;

    public object[] Get(Type type) => preparedBeans.GetValueOrDefault(type)?.GetVals() ?? [];

    public void Freeze(Type type) => Entry(type).Frozen();

    public Dictionary<Type, object[]> ByType() =>
        preparedBeans.Where(entry => entry.Value.beans.Count > 0)
            .ToDictionary(entry => entry.Key, entry => entry.Value.GetVals());

    public Dictionary<string, object> ByName() => namedBeans.ToDictionary(entry => entry.Key, entry => entry.Value.ins!);

    private PreparedBeanCtx Entry(Type type)
    {
        if (!preparedBeans.TryGetValue(type, out PreparedBeanCtx? entry))
        {
            preparedBeans[type] = entry = new PreparedBeanCtx();
        }

        return entry;
    }
}
