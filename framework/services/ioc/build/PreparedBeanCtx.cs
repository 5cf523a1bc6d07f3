namespace zorv.ioc;

/// <summary>The beans of one type made so far.</summary>
internal sealed class PreparedBeanCtx
{
    public readonly List<BeanDefinition> beans = [];

    /// <summary>Whether further beans are refused, because somebody relies on those that are there.</summary>
    public bool IsFrozen { get; private set; }

    public void Frozen() => IsFrozen = true;

    public object[] GetVals()
    {
        Frozen();
        return beans.Select(bean => bean.ins!).ToArray();
    }
}
