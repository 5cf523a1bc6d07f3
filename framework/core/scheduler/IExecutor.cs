namespace zorv.scheduler;

/// <summary>Runs commands. The answers tell whether a command was accepted.</summary>
public interface IExecutor
{
    bool Execute(Runnable cmd);

    bool Execute(IRunnable cmd);
}
