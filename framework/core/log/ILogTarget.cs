namespace zorv.log;

/// <summary>Takes records, each as texts that belong together.</summary>
public interface ILogTarget
{
    void WriteLog(params string[] parts);
}
