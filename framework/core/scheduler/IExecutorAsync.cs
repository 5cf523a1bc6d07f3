namespace zorv.scheduler;

/// <summary>Runs asynchronous commands. The answers tell whether a command was accepted.</summary>
public interface IExecutorAsync
{
    bool Execute(RunnableTask cmd);

    bool Execute(IRunnableTask cmd);
}
