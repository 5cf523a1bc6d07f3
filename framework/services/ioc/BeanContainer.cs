using zorv.config;

namespace zorv.ioc;

/// <summary>
/// A finished set of beans, found by name or by type: their own class, an interface of it, or object. The parent is
/// not searched; see <see cref="MergeBeanContainer"/>.
/// </summary>
public class BeanContainer(
    IProperties prots, BeanContainer? parent, Dictionary<Type, object[]> typeBeans, Dictionary<string, object> namedBeans)
{
    private const int MaxChain = 128;

    private readonly Dictionary<Type, object[]> TypeBeans = typeBeans;
    private readonly Dictionary<string, object> NamedBeans = namedBeans;

    public IProperties Prots { get; } = prots;

    public BeanContainer? Parent { get; } = parent;

    /// <summary>Makes one container of a container and all its ancestors.</summary>
    public static BeanContainer? MergeBeanContainer(BeanContainer? container)
    {
        if (container?.Parent is null)
        {
            return container;
        }

        var chain = new List<BeanContainer>();
        for (BeanContainer? next = container; next is not null; next = next.Parent)
        {
            chain.Add(next);
            if (chain.Count == MaxChain)
            {
                throw new Exception("too many loop times");
            }
        }

        var names = new Dictionary<string, object>();
        var cfgs = new Dictionary<string, string>();
        foreach (BeanContainer link in chain)
        {
            foreach ((string name, object bean) in link.NamedBeans)
            {
                if (!names.TryAdd(name, bean))
                {
                    throw new Exception($"duplicate bean with name {name}");
                }
            }

            foreach ((string key, string value) in link.Prots.Cfgs)
            {
                if (!cfgs.TryAdd(key, value) && cfgs[key] != value)
                {
                    throw new Exception($"duplicate config key with name {key}");
                }
            }
        }

        var types = chain.SelectMany(link => link.TypeBeans)
            .GroupBy(entry => entry.Key, entry => entry.Value)
            .ToDictionary(group => group.Key, group => group.SelectMany(beans => beans).ToArray());
        return new BeanContainer(new Properties(cfgs), null, types, names);
    }

    public object? GetBean(string name) => NamedBeans.GetValueOrDefault(name);

    public T? GetBean<T>(string name) => GetBean(name) is { } bean ? (T)bean : default;

    public object? GetBean(Type type) => Single(GetBeans(type), type);

    public T? GetBean<T>() => Single(GetBeans<T>(), typeof(T));

    public object[] GetBeans(Type type) => TypeBeans.GetValueOrDefault(type) ?? [];

    public T[] GetBeans<T>() => Array.ConvertAll(GetBeans(typeof(T)), bean => (T)bean);

    public bool HasBean(Type type) => TypeBeans.ContainsKey(type);

    public bool HasBean(string name) => NamedBeans.ContainsKey(name);

    /// <summary>A finished container fills nobody's members.</summary>
    public bool Autowire(object ins) => false;

    private static T? Single<T>(T[] beans, Type type) =>
        beans.Length > 1 ? throw new Exception($"duplicate bean type {type.Name}") : beans.FirstOrDefault();
}
