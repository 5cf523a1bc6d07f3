namespace zorv.log;

/// <summary>A log back end: takes finished records.</summary>
public interface ILog
{
    void Log(LogLevel level, string content, Exception exception);

    void Log(LogLevel level, string content);

    bool IsEnabled(LogLevel level);
}
