namespace zorv.log;

/// <summary>Makes the back end of a logger from its name.</summary>
public delegate ILog LogFactory(string name);

/// <summary>Gives every new logger its back end.</summary>
public static class LogManager
{
    public static readonly LogFactory ConsoleLogFactory = _ => new LogConsole();

    private static LogFactory factory = ConsoleLogFactory;

    /// <summary>Replaces the back end of loggers made afterwards; earlier ones keep theirs.</summary>
    public static void Init(LogFactory factory)
    {
        ArgumentNullException.ThrowIfNull(factory);
        LogManager.factory = factory;
    }

    public static ILog GetLogger(string name) => factory(name);
}
