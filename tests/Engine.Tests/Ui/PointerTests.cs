/*
 * Checks which objects hear of pointer events and in what order, and which phases touches go
 * through. The first test builds a small scene, plays a script of steps on a UiStage, and compares
 * the log that its targets write. PressTarget and DragTarget implement the engine's pointer
 * interfaces and do nothing but log their name and the event. The second test records the touches
 * from a callback in the loop's Frame phase.
 */
using Engine.Input;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class PointerTests
{
    // A list (L) from (0, 0) to (100, 100) with a button (B) from (10, 10) to (50, 50); beside it another button (C).
    [Theory]
    [InlineData("press 20,20; release 20,20", "B enter, B down, B up, B click")]
    [InlineData("press 20,20; move 25,20; release 25,20", "B enter, B down, B up, B click")]
    [InlineData("press 160,20; move 160,90; release 160,90", "C enter, C down, C exit, C up")]
    [InlineData("press 160,20; move 160,90; move 160,20; release 160,20", "C enter, C down, C exit, C enter, C up, C click")]
    [InlineData("press 160,20; move 20,20; release 20,20", "C enter, C down, C exit, B enter, C up")]
    [InlineData("press 20,20; move 20,40; move 20,45; release 20,45", "B enter, B down, B up, L begin, L drag, L drag, L end")]
    [InlineData("press 70,70; move 70,90; release 70,90", "L begin, L drag, L end")]
    [InlineData("press 20,20; cancel", "B enter, B down, B up")]
    [InlineData("press 20,20; hide; release 20,20", "B enter, B down")]
    [InlineData("press 20,20; destroy; release 20,20; move 160,20", "B enter, B down, C enter")]
    [InlineData("press 20,20; destroy; move 20,60; release 20,60", "B enter, B down, L begin, L drag, L end")]
    [InlineData("move 20,20; move 160,20; move 160,90", "B enter, B exit, C enter, C exit")]
    public void EventsFollowFromWhatThePointerDoes(string steps, string expected)
    {
        using var stage = new UiStage();
        // One list shared by the three targets, so that the order between objects is checked as
        // well as within each.
        var log = new List<string>();
        Image list = stage.Add<Image>("L", new Rect(0, 0, 100, 100));
        list.Owner.AddComponent<DragTarget>().Log = log;
        Image button = stage.Add<Image>("B", new Rect(10, 10, 40, 40), list);
        button.Owner.AddComponent<PressTarget>().Log = log;

        // A label on a button takes the pointer for it.
        stage.Add<Text>("label", new Rect(0, 0, 40, 40), button).Text = "x";
        // C has no drag target above it, so leaving it while pressed gives only an exit. It still
        // gets the up wherever the release happens, and a click only if the pointer is back on it.
        stage.Add<Image>("C", new Rect(150, 10, 40, 40)).Owner.AddComponent<PressTarget>().Log = log;
        stage.Frame();

        foreach (string step in steps.Split("; "))
        {
            // "press 20,20" gives three words, while "cancel", "hide" and "destroy" give one; the
            // coordinates are therefore read only in the cases that have them.
            string[] words = step.Split(' ', ',');
            switch (words[0])
            {
                case "press":
                    stage.Press(int.Parse(words[1]), int.Parse(words[2]));
                    break;
                case "move":
                    stage.Move(int.Parse(words[1]), int.Parse(words[2]));
                    break;
                case "release":
                    stage.Release(int.Parse(words[1]), int.Parse(words[2]));
                    break;
                case "cancel":
                    stage.Send(InputEvent.PointerCancel());
                    break;
                case "hide":
                    // Hidden while pressed, the button hears neither up nor click from the later
                    // release.
                    button.Owner.SetActive(false);
                    break;
                case "destroy":
                    // The list goes on without the button: in the case that moves on to 20,60 it
                    // still begins a drag from the press that the button had received.
                    button.Owner.DestroyNow();
                    break;
            }
        }

        // A move of 5 is still a click, one of 20 is a drag. The button then gets its up without a
        // click, before the list gets its begin.
        Assert.Equal(expected, string.Join(", ", log));
    }

    [Fact]
    public void TouchesKeepTheirPhasesForWhoeverLooksOnceAFrame()
    {
        using var stage = new UiStage();
        var seen = new List<string>();
        // Runs once a frame. The five entries expected below match the three Sends and two Frames,
        // so a Send runs a frame as well.
        stage.Loop.Attach(LoopPhase.Frame, () => seen.Add(string.Join(" ", stage.Loop.Input.Touches.Select(t => $"{t.Id}:{t.Phase}"))));

        // Down and up again within one frame, while another finger stays.
        stage.Send(
            InputEvent.PointerDown(new(1, 1), pointer: 0), InputEvent.PointerDown(new(5, 5), pointer: 1),
            InputEvent.PointerUp(new(5, 5), pointer: 1));
        stage.Send(InputEvent.PointerMove(new(2, 2), pointer: 0));
        stage.Frame();
        stage.Send(InputEvent.PointerUp(new(2, 2), pointer: 0));
        stage.Frame();
        // Touch 1 is already up in the first frame but shows as Began there and as Ended in the
        // next, so a reader that looks once a frame misses neither. An ended touch is gone one
        // frame later, which leaves the last entry empty.
        Assert.Equal(["0:Began 1:Began", "0:Moved 1:Ended", "0:Stationary", "0:Ended", ""], seen);
    }

    private sealed class PressTarget : Component, IPressTarget, IClickTarget, IHoverTarget
    {
        public List<string> Log { get; set; } = [];

        public void OnPointerDown(PointerEvent pointer) => Log.Add($"{Name} down");

        public void OnPointerUp(PointerEvent pointer) => Log.Add($"{Name} up");

        public void OnPointerClick(PointerEvent pointer) => Log.Add($"{Name} click");

        public void OnPointerEnter(PointerEvent pointer) => Log.Add($"{Name} enter");

        public void OnPointerExit(PointerEvent pointer) => Log.Add($"{Name} exit");
    }

    /// <summary>
    /// Takes drags only, so a press or hover on the list itself leaves nothing in the log until the
    /// pointer has moved far enough.
    /// </summary>
    private sealed class DragTarget : Component, IDragTarget
    {
        public List<string> Log { get; set; } = [];

        public void OnDragBegin(PointerEvent pointer) => Log.Add($"{Name} begin");

        public void OnDrag(PointerEvent pointer) => Log.Add($"{Name} drag");

        public void OnDragEnd(PointerEvent pointer) => Log.Add($"{Name} end");
    }
}
