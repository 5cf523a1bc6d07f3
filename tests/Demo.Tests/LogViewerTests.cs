/*
 * Checks the log viewer on the screen: which lines it keeps, how large it makes its view, and how
 * keys scroll it. Each test starts in the standard scene, writes to the console or straight to
 * HandleLog, and compares the label's text and size with what was written.
 */
using System.Numerics;
using Engine;
using Engine.Input;
using Engine.Ui;

namespace Demo.Tests;

public sealed class LogViewerTests : DemoStage
{
    public LogViewerTests() => Load(Standard);

    private ScreenLoger Viewer => The<ScreenLoger>();

    /// <summary>
    /// Each entry ends with a line break, so the last piece of the split is empty and is left off:
    /// "a\nb\n" gives a and b.
    /// </summary>
    private string[] Lines => Viewer.logInfo!.Text.Split('\n')[..^1];

    private (Vector2 Content, Vector2 Text) Sizes =>
        (((UiTransform)Viewer.scrollContent!.Transform).Size, Viewer.logInfo!.UiTransform.Size);

    private int Trims => Terminal.ToString().AsSpan().Count("超了啊");

    [Theory]
    [InlineData(1000, true)]
    [InlineData(1000, false)]
    [InlineData(0, true)]
    public void ALineTooManyIsShownBeforeTheOneTrimThatItCauses(int maxLogs, bool isHooked)
    {
        Action<string> write = isHooked ? EngineConsole.Info : line => Viewer.HandleLog(line, null, ConsoleLevel.Info);
        string[] lines = [.. Enumerable.Range(0, maxLogs + 3).Select(i => $"{i}")];
        Viewer.maxLogs = maxLogs;
        // With a limit of 1000, 1001 lines are written: the text shows them all while the entries
        // are already cut to 1000. Two more lines cause two more trims, and the text again holds
        // 1001, without the oldest two. With a limit of 0 the same steps leave one line in the
        // text.
        Array.ForEach(lines[..^2], write);
        Frame();
        Assert.Equal(lines[..^2], Lines);
        Assert.Equal((maxLogs, 1), (Viewer.Entries.Length, Trims));

        Array.ForEach(lines[^2..], write);
        Frame();
        Frame();
        Assert.Equal(lines[2..], Lines);
        Assert.Equal((maxLogs, 3), (Viewer.Entries.Length, Trims));
    }

    [Fact]
    public void TheViewIsSizedToItsLinesAndShowsMarkupAsItIs()
    {
        Click("Show Log");
        Assert.Equal((true, false), (Viewer.scrollView!.ActiveSelf, Viewer.callbackView!.ActiveSelf));
        EngineConsole.Info("<b>bold</b>");
        EngineConsole.Info("The character with Unicode value " + new string('x', 300));
        Frame();
        Assert.Equal("<b>bold</b>\n", Viewer.logInfo!.ShownText);
        // The second line is not shown and doesn't widen the view, but it still counts for the
        // height.
        Assert.Equal((new Vector2(600, 2 * 16.3f), new Vector2(1214, 571)), Sizes);

        EngineConsole.Info(new string('x', 200));
        EngineConsole.Info("two\nlines");
        Frame();
        // Five lines, as "two\nlines" counts twice; the 200 characters widen the content from 600
        // to 1000.
        Assert.Equal((new Vector2(1000, 5 * 16.3f), new Vector2(1600, 571)), Sizes);
        Assert.Equal(5 * 16.3f, Viewer.logInfo.PreferredSize(Axis.Vertical), 0.1f);

        Click("Clear Log");
        Assert.Empty(Lines);
        Assert.Equal((new Vector2(600, 0), new Vector2(1214, 571)), Sizes);
        Click("Show Log");
        Assert.Equal((false, true), (Viewer.scrollView.ActiveSelf, Viewer.callbackView.ActiveSelf));
    }

    [Fact]
    public void EveryKindOfLineBreakGetsItsRoom()
    {
        Click("Show Log");
        EngineConsole.Info("1\r2\r\n3\u20284\u20295\u00856\f7\v8");
        Frame();
        // Seven breaks make eight lines, as \r\n is a single break.
        Assert.Equal(8 * 16.3f, Sizes.Content.Y, 0.1f);

        // The text ends with a line break, so the label has an empty line more.
        Assert.Equal(9 * 16.3f, Viewer.logInfo!.PreferredSize(Axis.Vertical), 0.1f);
    }

    [Fact]
    public void TheViewFollowsTheNewestLineAndKeysScrollPastNone()
    {
        Click("Show Log");
        Parallel.For(0, 5000, i => EngineConsole.Info($"line {i}"));
        EngineConsole.Info("newest");
        Frame();
        Assert.Equal(1001, Lines.Length);
        Assert.EndsWith("newest\n", Viewer.logInfo!.ShownText);

        HashSet<string> seen = [];
        Loop.Ui.Selection.Select(Find("Down"));
        Press(Key.Up, Key.Down, Key.Up, Key.Down);
        for (int i = 0; i < 200; i++)
        {
            seen.UnionWith(Viewer.logInfo.ShownText.Split('\n'));
            // A held key scrolls up to the oldest line and leaves the selection on Down; the fresh
            // press afterwards moves it on.
            Loop.Input.Report(InputEvent.KeyDown(Key.Up, isRepeat: true));
            Frame();
        }

        Assert.Empty(Lines.Except(seen));
        Assert.StartsWith(Lines[0], Viewer.logInfo.ShownText);
        Assert.Equal("Down", Selected);
        Press(Key.Up);
        Assert.Equal("Clear Log", Selected);
    }

    [Fact]
    public void OneViewerKeepsTheLogThroughScenesAndUnhooksOnlyItself()
    {
        EngineConsole.Info("first");
        Load("confirm-dialog");
        EngineConsole.Info("without a view");
        Frame();
        Viewer.showOrHide();
        Load(Tracking);
        Load(Standard);
        Assert.Equal(["first", "without a view"], Lines);
        Click("Clear Log");

        Viewer.Enabled = false;
        EngineConsole.Info("unheard");
        Assert.Empty(Viewer.Entries);
        // The stage's own listener still hears the line that the viewer missed.
        Assert.Equal("unheard", TakeLog()[^1]);
    }
}
