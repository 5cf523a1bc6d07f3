using Engine;

namespace Ui.Tests;

/// <summary>What the console is told, as "Level: text", among the lines that a test adds itself.</summary>
public sealed class ConsoleLog : IDisposable
{
    private readonly List<string> m_Lines = [];

    public ConsoleLog() => EngineConsole.Written += Note;

    public void Add(string line) => m_Lines.Add(line);

    /// <summary>The lines since the last time.</summary>
    public string[] Take()
    {
        string[] taken = [.. m_Lines];
        m_Lines.Clear();
        return taken;
    }

    public void Dispose() => EngineConsole.Written -= Note;

    private void Note(ConsoleMessage message) => Add($"{message.Level}: {message.Text}");
}
