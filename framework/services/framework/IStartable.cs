namespace zorv.framework;

/// <summary>A bean that starts once all beans are set up.</summary>
public interface IStartable
{
    void Start();

    void Stop();
}
