namespace zorv.framework;

/// <summary>A bean that is set up before anything starts, and cleaned up after everything has stopped.</summary>
public interface IInitializer
{
    void Init();

    void Uninit();
}
