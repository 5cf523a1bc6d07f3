/*
 * Raises an event whose listeners throw or remove themselves during the call, and checks that the
 * others still hear it in order.
 */
namespace Engine.Tests.Core;

public class EventTests
{
    [Fact]
    public void ListenersMayFailAndLeaveWhileTheEventIsRaised()
    {
        var raised = new EngineEvent<int, string>();
        var heard = new List<string>();
        void Once(int number, string text)
        {
            heard.Add($"once {number} {text}");
            raised.RemoveListener(Once);
        }

        raised.AddListener(Once);
        raised.AddListener((_, _) => throw new InvalidOperationException("A faulty listener"));
        raised.AddListener((number, text) => heard.Add($"{number} {text}"));
        raised.Invoke(1, "a");
        raised.Invoke(2, "b");
        // Once left during the first call, yet the listeners after it were neither skipped nor
        // called twice.
        Assert.Equal(["once 1 a", "1 a", "2 b"], heard);

        raised.RemoveAllListeners();
        raised.Invoke(3, "c");
        Assert.Equal(3, heard.Count);
        Assert.False(raised.HasListeners);
    }
}
