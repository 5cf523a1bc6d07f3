/*
 * Checks that SendMessage calls a method by name on each component that has it, even on an
 * inactive object.
 */
namespace Engine.Tests.Scene;

public sealed class MessageTests
{
    [Fact]
    public void AMessageReachesEveryReceiverThoughOneFailsAndNoneIsNoFault()
    {
        using var loop = new GameLoop();
        var target = new SceneObject("Target", typeof(Receiver), typeof(Receiver));
        target.SetActive(false);
        target.SendMessage(nameof(Receiver.Take), "text");
        // Both receivers throw on null, so the second is reached only if the first one's exception
        // is caught.
        target.SendMessage(nameof(Receiver.Take), null);
        target.SendMessage("Unknown", "text");
        Assert.All(target.GetComponents<Receiver>(), receiver => Assert.Equal(["text", null], receiver.Taken));

        target.DestroyNow();
        // On a destroyed object this must do nothing.
        target.SendMessage(nameof(Receiver.Take), "text");
    }

    private sealed class Receiver : Component
    {
        public List<string?> Taken { get; } = [];

        public void Take(string? text)
        {
            // Recorded before the check, so that a failed call is seen too.
            Taken.Add(text);
            ArgumentNullException.ThrowIfNull(text);
        }
    }
}
