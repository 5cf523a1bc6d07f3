namespace zorv.ioc;

/// <summary>A bean that wants to know its container once that is built.</summary>
public interface IBeanContainerAware
{
    void SetBeanContainer(BeanContainer container);
}
