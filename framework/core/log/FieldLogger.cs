using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace zorv.log;

/// <summary>Opens structured records at five levels. A class keeps one, named after itself.</summary>
public class FieldLogger
{
    public static readonly LogStubDummy LogDummy = new();

    [ThreadStatic]
    private static LogStubDefault? SharedProto;

    private readonly ILog logger;
    private IFieldLoggerFormatter formater = DefaultFormater;

    /// <summary>Names the logger after the class that constructs it.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    public FieldLogger()
        : this(new StackFrame(1).GetMethod()?.DeclaringType?.Name ?? "unknown")
    {
    }

    public FieldLogger(string name)
        : this(LogManager.GetLogger(name))
    {
    }

    public FieldLogger(ILog logger) => this.logger = logger;

    public static IFieldLoggerFormatter DefaultFormater { get; private set; } = new FieldLoggerFormatterKV();

    public bool IsEnabledTrace => IsEnabled(LogLevel.Trace);

    public bool IsEnabledDebug => IsEnabled(LogLevel.Debug);

    public bool IsEnabledInfo => IsEnabled(LogLevel.Info);

    public bool IsEnabledWarn => IsEnabled(LogLevel.Warn);

    public bool IsEnabledError => IsEnabled(LogLevel.Error);

    /// <summary>Sets the formatter of loggers made afterwards.</summary>
    public static void SetDefaultFormater(IFieldLoggerFormatter formatter) => DefaultFormater = formatter;

    public void SetFormater(IFieldLoggerFormatter formatter) => formater = formatter;

    public ILogStub Trace() => Open(LogLevel.Trace);

    public ILogStub Debug() => Open(LogLevel.Debug);

    public ILogStub Info() => Open(LogLevel.Info);

    public ILogStub Warn() => Open(LogLevel.Warn);

    public ILogStub Error() => Open(LogLevel.Error);

    public bool IsEnabled(LogLevel level) => logger.IsEnabled(level);

    /// <summary>Opens a record without asking whether the level is enabled.</summary>
    public LogStubDefault GetLog(LogLevel level)
    {
        LogStubDefault? stub = SharedProto;

        // A record that is still open belongs to a caller further up, who logs while computing a field.
        if (stub is null || stub.IsOpen)
        {
            SharedProto = stub = new LogStubDefault();
        }

        stub.Reset(logger, level, formater);
        return stub;
    }

    /// <summary>For the framework's own records: no failing back end may end a worker, a job or a shut-down.</summary>
    internal static FieldLogger Guarded(string name) => new(GuardedLog.Open(name));

    private ILogStub Open(LogLevel level) => logger.IsEnabled(level) ? GetLog(level) : LogDummy;
}
