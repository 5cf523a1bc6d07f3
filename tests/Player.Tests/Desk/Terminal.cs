using System.Diagnostics;
using System.Text;

namespace Player.Tests;

/// <summary>Shell commands that are running, and all that they have printed.</summary>
internal sealed class Terminal : IDisposable
{
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(5);

    private readonly string log;
    private readonly Process shell;

    public Terminal(string commands, string folder, Dictionary<string, string> environment)
    {
        // A file, as a pipe would stay open in the compiler's server.
        log = Path.GetTempFileName();
        var start = new ProcessStartInfo("bash", ["-ec", $"exec >>'{log}' 2>&1\n{commands}"]) { WorkingDirectory = folder };
        foreach ((string name, string value) in environment)
        {
            start.Environment[name] = value;
        }

        shell = Process.Start(start)!;
    }

    public string Output
    {
        get
        {
            using var reader = new StreamReader(File.Open(log, FileMode.Open, FileAccess.Read, FileShare.ReadWrite), Encoding.UTF8);
            return reader.ReadToEnd();
        }
    }

    public async Task Succeeds() => Assert.True(await Ends() == 0, Output);

    /// <returns>The exit code.</returns>
    public async Task<int> Ends()
    {
        await Until("the end", () => shell.HasExited);
        return shell.ExitCode;
    }

    public Task Says(string text, int times = 1) => Until($"\"{text}\"", () => Output.AsSpan().Count(text) >= times);

    public async Task Until(string what, Func<bool> isThere)
    {
        var clock = Stopwatch.StartNew();
        for (bool isOver = false; !isThere(); isOver = shell.HasExited || clock.Elapsed > Patience)
        {
            Assert.False(isOver, $"Waited in vain for {what}:\n{Output}");
            await Task.Delay(50);
        }
    }

    public void Dispose()
    {
        shell.Kill(entireProcessTree: true);
        shell.WaitForExit();
        shell.Dispose();
        File.Delete(log);
    }
}
