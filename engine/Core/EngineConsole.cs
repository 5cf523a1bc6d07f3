namespace Engine;

public enum ConsoleLevel : byte
{
    Info,
    Warning,
    Error,
    Exception,
}

public readonly record struct ConsoleMessage(ConsoleLevel Level, string Text, string? StackTrace);

/// <summary>The app's log: lines on the terminal, and a hook for whoever wants every message.</summary>
public static class EngineConsole
{
    [ThreadStatic]
    private static bool s_IsTelling;

    /// <summary>Raised for each message on the thread that wrote it. What a listener writes itself only goes to the terminal.</summary>
    public static event Action<ConsoleMessage>? Written;

    public static void Info(string text) => Write(new ConsoleMessage(ConsoleLevel.Info, text, null));

    public static void Warning(string text) => Write(new ConsoleMessage(ConsoleLevel.Warning, text, null));

    public static void Error(string text) => Write(new ConsoleMessage(ConsoleLevel.Error, text, null));

    public static void Exception(Exception exception) =>
        Write(new ConsoleMessage(ConsoleLevel.Exception, $"{exception.GetType().Name}: {exception.Message}", exception.ToString()));

    private static void Write(ConsoleMessage message)
    {
        Print(message);
        if (s_IsTelling)
        {
            return;
        }

        s_IsTelling = true;
        foreach (Action<ConsoleMessage> listener in Delegate.EnumerateInvocationList(Written))
        {
            // A listener's exception must not reach the caller, which is often handling another fault.
            LifeCycle.Guard((listener, message), static l => l.listener(l.message));
        }

        s_IsTelling = false;
    }

    private static void Print(ConsoleMessage message)
    {
        TextWriter writer = message.Level >= ConsoleLevel.Error ? Console.Error : Console.Out;
        writer.WriteLine($"{DateTime.Now:HH:mm:ss.fff} {message.Level,-9} {message.StackTrace ?? message.Text}");
    }
}
