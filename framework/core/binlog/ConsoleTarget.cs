/*
 * Joins a record's parts without separators and prints them as a line.
 */
using zorv.log;

namespace zorv.binlog;

public class ConsoleTarget : ILogTarget
{
    public void WriteLog(params string[] parts) => Console.Out.WriteLine(string.Concat(parts));
}
