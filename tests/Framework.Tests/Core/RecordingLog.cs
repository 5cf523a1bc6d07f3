/*
 * Lets a test read back what was logged, in call order. Log itself does not filter: a record below
 * the lowest level is kept unless the caller asks IsEnabled first.
 */
using zorv.log;

namespace Framework.Tests.Core;

/// <summary>A back end that keeps its records.</summary>
internal sealed class RecordingLog(LogLevel lowest = LogLevel.Trace) : ILog
{
    public List<(LogLevel Level, string Content, Exception? Error)> Records { get; } = [];

    public void Log(LogLevel level, string content, Exception exception) => Records.Add((level, content, exception));

    public void Log(LogLevel level, string content) => Records.Add((level, content, null));

    public bool IsEnabled(LogLevel level) => level >= lowest;
}
