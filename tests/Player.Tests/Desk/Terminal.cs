/*
 * Runs bash commands in a process of their own and lets a test wait for what they do. The shell
 * appends both its output streams to a temporary file, which can be read from its start at any
 * time, even while the commands run. Until is the polling loop under the other waits; it fails the
 * test, with the whole log, once the shell has ended or patience has run out.
 */
using System.Diagnostics;
using System.Text;

namespace Player.Tests;

/// <summary>Shell commands that are running, and all that they have printed.</summary>
internal sealed class Terminal : IDisposable
{
    private static readonly TimeSpan s_Patience = TimeSpan.FromMinutes(5);

    private readonly string m_Log;
    private readonly Process m_Shell;

    public Terminal(string commands, string folder, Dictionary<string, string> environment)
    {
        // A file, as a pipe would stay open in the compiler's server.
        m_Log = Path.GetTempFileName();
        // With -e the script stops at its first failing command, and that command's exit code is
        // what Ends returns.
        var start = new ProcessStartInfo("bash", ["-ec", $"exec >>'{m_Log}' 2>&1\n{commands}"]) { WorkingDirectory = folder };
        foreach ((string name, string value) in environment)
        {
            start.Environment[name] = value;
        }

        m_Shell = Process.Start(start)!;
    }

    public string Output
    {
        get
        {
            using var reader = new StreamReader(File.Open(m_Log, FileMode.Open, FileAccess.Read, FileShare.ReadWrite), Encoding.UTF8);
            return reader.ReadToEnd();
        }
    }

    public async Task Succeeds() => Assert.True(await Ends() == 0, Output);

    /// <returns>The exit code.</returns>
    public async Task<int> Ends()
    {
        await Until("the end", () => m_Shell.HasExited);
        return m_Shell.ExitCode;
    }

    public Task Says(string text, int times = 1) => Until($"\"{text}\"", () => Output.AsSpan().Count(text) >= times);

    public async Task Until(string what, Func<bool> isThere)
    {
        var clock = Stopwatch.StartNew();
        // The condition is checked once more after the shell was seen to end, so text printed just
        // before the exit still counts.
        for (bool isOver = false; !isThere(); isOver = m_Shell.HasExited || clock.Elapsed > s_Patience)
        {
            Assert.False(isOver, $"Waited in vain for {what}:\n{Output}");
            await Task.Delay(50);
        }
    }

    public void Dispose()
    {
        m_Shell.Kill(entireProcessTree: true);
        m_Shell.WaitForExit();
        m_Shell.Dispose();
        File.Delete(m_Log);
    }
}
