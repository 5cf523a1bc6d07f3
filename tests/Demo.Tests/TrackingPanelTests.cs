/*
 * Checks where the tracking panel, drawn through the immediate GUI, puts its rows and which track
 * calls its buttons send. Both the expected places and the clicks count rows from the screen's
 * upper edge.
 */
using System.Numerics;
using Engine;
using Engine.Input;
using Engine.Ui;

namespace Demo.Tests;

public sealed class TrackingPanelTests : DemoStage
{
    private const string Player = "zid=102, server_id=1, role_id=6, user_id=0, scene=123, scene_id=321";

    /// <summary>
    /// A step is the height divided by nine, rounded down, and 10 of it is the gap: 1920 gives 213,
    /// so rows are 203 high and row 5 begins at 10 + 5 * 213 = 1075. A height of 100 gives steps of
    /// 11 and rows 1 high.
    /// </summary>
    [Theory]
    [InlineData(1080, 1920, 203, 223, 1075, 1288)]
    [InlineData(300, 100, 1, 21, 65, 76)]
    public void RowsAreWholeNinthsOfTheScreen(int width, int height, int row, int back, int ups, int fps)
    {
        AppFacts.ScreenSize = new Vector2(width, height);
        Load(Tracking);
        Assert.Equal(
            [("QXTrackDemo", 50f, At(10)), ("Back", 40f, At(back)), ("ups log", 40f, At(ups)), ("fps log", 40f, At(fps))],
            Find(nameof(ImmediateGui)).GetComponentsInChildren<Text>().Select(t => (t.Text, t.FontSize, Area(t.UiTransform))));

        Rect At(int y) => new(50, y, width - 100, row);

        Rect Area(UiTransform place)
        {
            Vector2 corner = place.ScreenCenter - (place.Size / 2);
            // Turns y around: screen places count from the lower edge, the expected rows from the
            // upper.
            return new Rect(corner.X, height - corner.Y - place.Size.Y, place.Size.X, place.Size.Y);
        }
    }

    [Fact]
    public void ButtonsSendTheirEventsAndBackLeadsToTheTestScreen()
    {
        const string Delay = $"track(ups_delay, {{fps=30, {Player}, server_ip=192.168.1.10, server_port=6678, avg_ping=200, min_ping=150, "
            + "max_ping=300, server_respond_avg=250, server_respond_max=300, server_respond_min=200, netspeed_state=1, "
            + "netspeed_ip=192.0.2.1, netspeed_type=1, track_platform=vostrel})";
        const string Fps = $"track(ups_fps, {{{Player}, under30_cnt=10, under30_fps_avg=10, under30_fps_max=10, under30_fps_min=10}})";
        Load(Unified);
        Click(Tracking);
        Loop.RunUntil(() => Loop.World.Find(nameof(ImmediateGui)) != null);
        // Down twice leads to "ups log", hence the first Delay; rows 0 and 3 hold no button and
        // send nothing.
        Press(Key.Down, Key.Down, Key.Enter);
        foreach (int row in (int[])[0, 3, 5, 6])
        {
            Click(Row(row));
        }

        Assert.Equal([Delay, Delay, Fps], RecordingHelper.TakeCalls());
        Click(Row(1));
        Loop.RunUntil(() => Loop.World.FindAll<UIMain>().Any());
        Frame();
        Assert.Equal(["Log Viewer", "Screen"], Loop.World.Roots.Select(root => root.Name));
        Assert.Equal("login", Selected);

        // A height of 960 gives steps of 106, and 50 below a step's start lies within its row.
        static Vector2 Row(int number) => new(270, 960 - (number * 106) - 50);
    }
}
