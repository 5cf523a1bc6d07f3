using zorv.config;
using zorv.utils;

namespace zorv.ioc;

/// <summary>
/// Makes the beans that are registered with it, fills their members with configuration values and with each other,
/// and hands them out as a container.
/// </summary>
/// <remarks>
/// There is no dependency graph. The build goes over the unfinished beans again and again: one whose members can't be
/// filled yet waits for a later cycle.
/// </remarks>
public class BeanContainerBuilder : IBeanBuildEnvironment
{
    private const int MAX_CONTINUE_TIMES = 1024;

    private readonly ValueAttributeProcessor valueAttributeProcessor = new();
    private readonly AutowiredAttributeProcessor autowiredAttributeProcessor = new();
    private readonly ConfigurationAttributeProcessor configurationAttributeProcessor = new();
    private readonly BeanContainer? parent;
    private readonly IProperties properties;
    private readonly PreparedBeans preparedBeans;
    private readonly BeanDefinitionMaker definitionMaker;

    // Registered and not yet taken up by a cycle.
    private readonly List<BeanDefinition> beanDefinitions = [];

    public BeanContainerBuilder(BeanContainer? parent, IProperties properties)
    {
        ArgumentNullException.ThrowIfNull(properties);
        this.parent = BeanContainer.MergeBeanContainer(parent);
        this.properties = properties;
        preparedBeans = new PreparedBeans(this.parent);
        definitionMaker = new BeanDefinitionMaker(this);
    }

    /// <summary>Turns configuration texts into the values of members.</summary>
    public IValueConvert ValueConvert { get; set; } = new ValueConvertDefault();

    public bool RegisterBean(Type type) =>
        type.IsClass ? RegisterBean(definitionMaker.Make(type)) : throw new Exception("bean must class");

    public bool RegisterBean<T>(string? name = null)
    {
        BeanDefinition bean = definitionMaker.Make(typeof(T));
        bean.name = name ?? bean.name;
        return RegisterBean(bean);
    }

    /// <summary>Registers a ready object, whose members are filled all the same.</summary>
    public bool RegisterBean(object ins, string? name)
    {
        BeanDefinition bean = definitionMaker.Make(ins.GetType());
        bean.newins = () => ins;
        bean.name = name ?? bean.name;
        return RegisterBean(bean);
    }

    public bool RegisterBean(BeanDefinition cfg)
    {
        beanDefinitions.Add(cfg);
        return true;
    }

    public BeanContainer Build()
    {
        List<BeanDefinition> working = [];
        List<BeanDefinition> deferred = [];
        bool progress = true;
        for (int cycle = 0; progress && cycle < MAX_CONTINUE_TIMES; cycle++)
        {
            TakeUpRegistered(working, deferred);

            // Arrays come late, when no further bean can be made for them, and missing optional beans last.
            progress = FinishBeans(ref working, bean => !bean.hasArrayMember && FillMembers(bean))
                || TakeUpDeferred(working, deferred)
                || FinishBeans(ref working, FillMembers)
                || FinishWithoutOptional(ref working);
        }

        if (working.Count > 0)
        {
            throw new Exception("bean auto wire failed, left beans:" + string.Concat(working.Select(Describe)));
        }

        var container = new BeanContainer(properties, parent, preparedBeans.ByType(), preparedBeans.ByName());
        BeanPostProcessing.Run(container);
        return container;
    }

    public bool HasProperty(string key, AutowiredScope scope) =>
        properties.Get(key) is not null || (InParent(scope)?.Prots.ContainsKey(key) ?? false);

    public string? GetProperty(string key, AutowiredScope scope) =>
        properties.Get(key) ?? InParent(scope)?.Prots.Get(key);

    public bool HasBean(string name, AutowiredScope scope) =>
        preparedBeans.Has(name) || (InParent(scope)?.HasBean(name) ?? false);

    public bool HasBean(Type type, AutowiredScope scope) =>
        preparedBeans.Has(type) || (InParent(scope)?.HasBean(type) ?? false);

    public object[] GetBeans(Type type, AutowiredScope scope) =>
        [.. preparedBeans.Get(type), .. InParent(scope)?.GetBeans(type) ?? []];

    public void FrozenBean(Type type) => preparedBeans.Freeze(type);

    public object? GetBean(string name, AutowiredScope scope) =>
        preparedBeans.Get(name) ?? InParent(scope)?.GetBean(name);

    private static IEnumerable<AutoWireDefition> MissingMembers(BeanDefinition bean) =>
        bean.autoWireMembers.Where(member => member.autowireIns is null && member.required);

    /// <summary>Whether the bean lacks one that another of these will make once it is finished.</summary>
    private static bool WaitsForAnother(BeanDefinition bean, List<BeanDefinition> unfinished) =>
        bean.autoWireMembers.Exists(
            member => member.autowireIns is null && unfinished.Exists(other => other != bean && Makes(other, member)));

    private static bool Makes(BeanDefinition configuration, AutoWireDefition member) =>
        configuration.configurationBeans.Exists(bean => Fits(bean, member) || Makes(bean, member));

    private static bool Fits(BeanDefinition bean, AutoWireDefition member) =>
        member.name is null ? BeanClass.Of(bean.type).IndexTypes.Contains(member.type) : member.name == bean.name;

    private static string Describe(BeanDefinition bean)
    {
        string missing = string.Concat(MissingMembers(bean).Select(member => member.type.FullName + ","));
        return $"{bean.type.FullName}[{bean.name}] missing required beans {missing}\n";
    }

    private BeanContainer? InParent(AutowiredScope scope) => scope == AutowiredScope.ALL_CONTAINER ? parent : null;

    private void TakeUpRegistered(List<BeanDefinition> working, List<BeanDefinition> deferred)
    {
        foreach (BeanDefinition bean in beanDefinitions)
        {
            if (bean.ins is not null)
            {
                preparedBeans.Add(bean);
            }
            else
            {
                (IsWanted(bean) ? working : deferred).Add(bean);
            }
        }

        beanDefinitions.Clear();
    }

    /// <returns>Whether the conditions of any deferred bean have come true.</returns>
    private bool TakeUpDeferred(List<BeanDefinition> working, List<BeanDefinition> deferred)
    {
        List<BeanDefinition> wanted = deferred.FindAll(IsWanted);
        working.AddRange(wanted);
        return deferred.RemoveAll(wanted.Contains) > 0;
    }

    private bool IsWanted(BeanDefinition bean) => bean.condition?.CheckOk(this) ?? true;

    /// <summary>Makes the beans that are not there yet and drops those from the list that can be finished.</summary>
    /// <returns>Whether there were any.</returns>
    private bool FinishBeans(ref List<BeanDefinition> beans, Func<BeanDefinition, bool> finish)
    {
        var unfinished = new List<BeanDefinition>();
        foreach (BeanDefinition bean in beans)
        {
            if (bean.ins is null)
            {
                bean.ins = bean.newins?.Invoke();
                preparedBeans.Add(bean);
            }

            if (finish(bean))
            {
                configurationAttributeProcessor.Process(this, bean);
            }
            else
            {
                unfinished.Add(bean);
            }
        }

        bool progress = unfinished.Count < beans.Count;
        beans = unfinished;
        return progress;
    }

    /// <summary>
    /// Gives up on optional members. Configuration classes go first, and of them those that wait for no other, because
    /// what they make may be what the rest is missing.
    /// </summary>
    private bool FinishWithoutOptional(ref List<BeanDefinition> beans)
    {
        List<BeanDefinition> configurations = beans.FindAll(bean => bean.configurationBeans.Count > 0);
        return FinishBeans(ref beans, bean => configurations.Contains(bean) && HasRequired(bean) && !WaitsForAnother(bean, configurations))
            || FinishBeans(ref beans, bean => configurations.Contains(bean) && HasRequired(bean))
            || FinishBeans(ref beans, HasRequired);
    }

    private bool HasRequired(BeanDefinition bean) => FillMembers(bean) || !MissingMembers(bean).Any();

    private bool FillMembers(BeanDefinition bean)
    {
        if (!bean.valueInjected)
        {
            valueAttributeProcessor.Process(this, bean);
        }

        return autowiredAttributeProcessor.Process(this, bean);
    }
}
