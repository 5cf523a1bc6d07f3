namespace zorv.log;

/// <summary>Keeps the failures of a back end from those who log: the record goes to standard error instead.</summary>
internal sealed class GuardedLog(ILog backEnd) : ILog
{
    /// <summary>A class makes its logger at the first use, which may be in a worker's catch block.</summary>
    public static GuardedLog Open(string name)
    {
        try
        {
            return new GuardedLog(LogManager.GetLogger(name));
        }
        catch (Exception e)
        {
            Tell("log back end of ", name, " can't be made, the console stands in: ", e.Message);
            return new GuardedLog(new LogConsole());
        }
    }

    /// <summary>The last resort when a log fails. Never throws.</summary>
    public static void Tell(params object?[] parts)
    {
        try
        {
            Console.Error.WriteLine(string.Concat(parts));
        }
        catch (Exception)
        {
            // It may lead to the same full disk, and nobody is left to tell.
        }
    }

    public void Log(LogLevel level, string content, Exception exception) => Write(level, content, exception);

    public void Log(LogLevel level, string content) => Write(level, content, null);

    public bool IsEnabled(LogLevel level)
    {
        try
        {
            return backEnd.IsEnabled(level);
        }
        catch (Exception e)
        {
            Tell("log back end failed: ", e.Message);
            return true;
        }
    }

    private void Write(LogLevel level, string content, Exception? error, bool again = false)
    {
        try
        {
            if (error is null)
            {
                backEnd.Log(level, content);
            }
            else
            {
                backEnd.Log(level, content, error);
            }
        }
        catch (ThreadInterruptedException) when (!again)
        {
            // An executor was stopped while the back end waited for a lock. That was meant for the thread's next wait.
            Write(level, content, error, again: true);
            Thread.CurrentThread.Interrupt();
        }
        catch (Exception e)
        {
            Tell("log back end failed: ", e.Message, " Its record: ", content, error);
        }
    }
}
