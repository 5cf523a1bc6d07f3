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
    /// <summary>Raised for each message on the thread that wrote it.</summary>
    public static event Action<ConsoleMessage>? Written;

    public static void Info(string text) => Write(new ConsoleMessage(ConsoleLevel.Info, text, null));

    public static void Warning(string text) => Write(new ConsoleMessage(ConsoleLevel.Warning, text, null));

    public static void Error(string text) => Write(new ConsoleMessage(ConsoleLevel.Error, text, null));

    public static void Exception(Exception exception) =>
        Write(new ConsoleMessage(ConsoleLevel.Exception, $"{exception.GetType().Name}: {exception.Message}", exception.ToString()));

    private static void Write(ConsoleMessage message)
    {
        TextWriter writer = message.Level >= ConsoleLevel.Error ? Console.Error : Console.Out;
        writer.WriteLine($"{DateTime.Now:HH:mm:ss.fff} {message.Level,-9} {message.StackTrace ?? message.Text}");
        Written?.Invoke(message);
    }
}
