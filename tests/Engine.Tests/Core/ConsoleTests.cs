/*
 * Checks that a console listener which throws doesn't keep the next one from hearing a message,
 * and that a listener may write to the console without being called again for its own line.
 */
namespace Engine.Tests.Core;

public class ConsoleTests
{
    [Fact]
    public void AListenerMayFailAndWriteItself()
    {
        var heard = new List<string>();
        void Faulty(ConsoleMessage message) => throw new InvalidOperationException(message.Text);
        void Chatty(ConsoleMessage message)
        {
            heard.Add(message.Text);
            EngineConsole.Info("an answer");
        }

        EngineConsole.Written += Faulty;
        EngineConsole.Written += Chatty;
        EngineConsole.Warning("one");
        EngineConsole.Warning("two");
        EngineConsole.Written -= Faulty;
        EngineConsole.Written -= Chatty;
        Assert.Equal(["one", "two"], heard);
    }
}
