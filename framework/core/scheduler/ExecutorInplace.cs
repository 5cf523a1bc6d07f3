namespace zorv.scheduler;

/// <summary>Runs commands at once on the calling thread, which also gets their failures.</summary>
public class ExecutorInplace : IExecutor
{
    public bool Execute(Runnable cmd)
    {
        cmd();
        return true;
    }

    public bool Execute(IRunnable cmd)
    {
        cmd.Run();
        return true;
    }
}
