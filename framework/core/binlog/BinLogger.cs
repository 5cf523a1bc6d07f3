using System.Collections.Concurrent;
using zorv.log;

namespace zorv.binlog;

/// <summary>
/// A log back end that writes compressed files into the working directory. Records are gathered in memory first:
/// they reach the files when it is full, with <see cref="Flush"/> or <see cref="Dispose"/>, and when the process ends.
/// </summary>
public sealed class BinLogger : ILog, IDisposable
{
    private const int BufferSize = 4 * 1024 * 1024;

    // Every class may have a logger of its own: they share one buffer for each folder.
    private static readonly ConcurrentDictionary<string, Lazy<BinLogTarget>> targets = new();

    private static volatile bool processEnds;

    private readonly BinLogTarget logTarget;

    static BinLogger()
    {
        AppDomain.CurrentDomain.ProcessExit += (_, _) => CloseAll();
        AppDomain.CurrentDomain.UnhandledException += (_, _) => CloseAll();
    }

    public BinLogger()
    {
        string folder = Path.GetFullPath(".");
        logTarget = targets.GetOrAdd(folder, new Lazy<BinLogTarget>(() => new BinLogTarget(BufferSize, folder, 0))).Value;
    }

    public LogLevel Level { get; set; } = LogLevel.Trace;

    public bool IsEnabled(LogLevel level) => level >= Level;

    public void Log(LogLevel level, string content) => Write(content);

    public void Log(LogLevel level, string content, Exception exception) => Write(content, exception.StackTrace ?? "");

    public void Flush() => logTarget.Flush();

    /// <summary>Writes what is gathered and closes the files; they open again for later records.</summary>
    public void Dispose() => logTarget.Close();

    internal static void CloseAll()
    {
        processEnds = true;
        foreach (Lazy<BinLogTarget> target in targets.Values)
        {
            try
            {
                target.Value.Close();
            }
            catch (Exception e)
            {
                GuardedLog.Tell(e);
            }
        }
    }

    private void Write(params string[] parts)
    {
        logTarget.WriteLog(parts);

        // The game's own handlers may come later, and the reason of a crash is what matters most.
        if (processEnds)
        {
            logTarget.TryFlush();
        }
    }
}
