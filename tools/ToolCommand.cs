using System.CommandLine;

namespace Tools;

/// <summary>How every tool runs its command line: a mistake is told in one line and gives the exit code 1.</summary>
internal static class ToolCommand
{
    /// <summary>Runs the command. A file that can't be read or written always counts as a mistake.</summary>
    /// <returns>The exit code.</returns>
    public static int Run(RootCommand command, string[] arguments, TextWriter output, TextWriter errors, Predicate<Exception> isMistake)
    {
        command.Options.Remove(command.Options.OfType<VersionOption>().Single());
        try
        {
            ParseResult given = command.Parse(arguments);
            if (given.Errors is [var mistake, ..])
            {
                return Refuse($"{mistake.Message} See --help.");
            }

            return arguments.Contains("")
                ? Refuse("An argument is empty.")
                : given.Invoke(new InvocationConfiguration { Output = output, Error = errors, EnableDefaultExceptionHandler = false });
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException || isMistake(e))
        {
            return Refuse(e.Message);
        }

        int Refuse(string reason)
        {
            errors.WriteLine($"error: {reason}");
            return 1;
        }
    }
}
