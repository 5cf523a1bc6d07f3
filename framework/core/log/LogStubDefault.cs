/*
 * Collects the fields of a log record and hands the finished text to a back end. FieldLogger calls
 * Reset to bind the stub to a logger, level and formatter; callers then chain With, and Log sends
 * the text. Log also frees the stub for reuse, so a caller must not touch it afterwards: it may
 * already hold the next record.
 */
using System.Text;
using zorv.utils;

namespace zorv.log;

/// <summary>Builds the text of one record at a time; each thread reuses its own.</summary>
public class LogStubDefault : ILogStub
{
    public const string DESC = "@desc";

    private static int BUF_SIZE = 8192;

    private StringBuilder builder = new(BUF_SIZE);
    private ILog logger = null!;
    private IFieldLoggerFormatter formater = null!;
    private LogLevel level;
    private Exception? exception;
    /// <summary>
    /// Volatile because Log may run on another thread after an await: the owner that sees false
    /// also sees the cleared builder and exception.
    /// </summary>
    private volatile bool isOpen;

    internal LogStubDefault()
    {
    }

    internal bool IsOpen => isOpen;

    /// <summary>Sets how many characters a thread's builder keeps between records.</summary>
    public static void SetBufSize(int size)
    {
        // 1024 itself is refused. A lower limit reaches an existing stub at its next Reset; a
        // higher one doesn't enlarge its builder.
        Args.Verify(size > 1024, "size must greater than 1024");
        BUF_SIZE = size;
    }

    public ILogStub With(string? key, long value)
    {
        formater.With(builder, key, value);
        return this;
    }

    public ILogStub With(string? key, double value)
    {
        formater.With(builder, key, value);
        return this;
    }

    public ILogStub With(string? key, bool value)
    {
        formater.With(builder, key, value);
        return this;
    }

    public ILogStub With(string? key, string? value)
    {
        formater.With(builder, key, value);
        return this;
    }

    public ILogStub With(string? key, ISerialize2Json? value)
    {
        formater.With(builder, key, value);
        return this;
    }

    public ILogStub With(string? key, object? value)
    {
        formater.With(builder, key, value);
        return this;
    }

    public ILogStub With(Exception? exception)
    {
        // Null keeps an exception added earlier; another exception replaces it.
        this.exception = exception ?? this.exception;
        return this;
    }

    public void Log(string? desc)
    {
        formater.With(builder, DESC, desc);
        string content = builder.ToString();
        (ILog target, LogLevel recordLevel, Exception? error) = (logger, level, exception);

        // Free before the back end runs: it may log itself, or fail. After an await the stub's own thread may
        // even take it up at once.
        builder.Clear();
        exception = null;
        isOpen = false;

        if (error is null)
        {
            target.Log(recordLevel, content);
        }
        else
        {
            target.Log(recordLevel, content, error);
        }
    }

    /// <summary>
    /// Shares the back end of the current record, but takes the default formatter, not the stub's.
    /// </summary>
    public FieldLogger BuildLog() => new(logger);

    internal void Reset(ILog logger, LogLevel level, IFieldLoggerFormatter formater)
    {
        this.logger = logger;
        this.level = level;
        this.formater = formater;
        exception = null;
        builder.Clear();
        // Clearing can leave the capacity that a long record needed. Replacing the builder keeps a
        // thread from holding that memory; a capacity equal to the limit stays.
        if (builder.Capacity > BUF_SIZE)
        {
            builder = new StringBuilder(BUF_SIZE);
        }

        isOpen = true;
    }
}
