using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Player;

/// <summary>Restarts the program with the same arguments, so that it stays the foreground job of the shell that started it.</summary>
internal static class Restart
{
    public static int Run()
    {
        // The first argument is the program's assembly, which only `dotnet` needs to be told.
        string program = Environment.ProcessPath!;
        string[] arguments = Environment.GetCommandLineArgs()[(Path.GetFileNameWithoutExtension(program) == "dotnet" ? 0 : 1)..];
        if (!OperatingSystem.IsWindows())
        {
            // The new start takes over this process; only a failure returns.
            ReplaceProcess(program, [program, .. arguments, null]);
        }

        using var game = Process.Start(program, arguments);
        game.WaitForExit();
        return game.ExitCode;
    }

    [DllImport("libc", EntryPoint = "execv")]
    private static extern int ReplaceProcess(string file, string?[] arguments);
}
