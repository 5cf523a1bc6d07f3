/*
 * Prints records at whatever level they come, and follows an error with the messages and stacks of
 * its chain.
 */
namespace zorv.log;

/// <summary>Writes records to standard output.</summary>
public class LogConsole : ILog
{
    private const int MaxInnerErrors = 20;

    public bool IsEnabled(LogLevel level) => true;

    public void Log(LogLevel level, string content) => Console.Out.WriteLine(content);

    public void Log(LogLevel level, string content, Exception exception)
    {
        Console.Out.WriteLine(content);
        Exception? error = exception;
        // The bound is inclusive: the error itself and up to 20 inner ones, 21 in all.
        for (int i = 0; i <= MaxInnerErrors && error is not null; i++, error = error.InnerException)
        {
            Console.Out.WriteLine(error.Message);
            Console.Out.WriteLine(error.StackTrace);
        }
    }
}
