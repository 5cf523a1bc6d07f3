namespace zorv.ioc;

/// <summary>A bean that has something to do once all beans are filled and processed.</summary>
public interface IAfterPropertiesSet
{
    void AfterPropertiesSet();
}
