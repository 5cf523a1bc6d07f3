/*
 * Tests three graphics: a CustomImage that changes its sprite by a status name, a trigger for
 * touches that begin outside its area, and a CustomNoneGraphic that catches the pointer unseen.
 * Messages on the engine's console are part of what is checked, so Note collects their text in
 * m_Log from construction to Dispose.
 */
using System.Numerics;
using CustomUi;
using Engine;
using Engine.Input;
using Engine.Tests.Ui;
using Engine.Ui;

namespace Ui.Tests.widgets;

public sealed class CustomImageTests : IDisposable
{
    private readonly UiStage m_Stage = new();
    private readonly List<string> m_Log = [];

    public CustomImageTests() => EngineConsole.Written += Note;

    public void Dispose()
    {
        // The event is static and would keep calling this instance after its test, mixing in the
        // messages of others.
        EngineConsole.Written -= Note;
        m_Stage.Dispose();
    }

    [Fact]
    public void ShowsThePictureOfAStatusAndTellsWhatIsMissing()
    {
        const string Scene = """
            { "objects": [ { "name": "a",
                             "components": [ { "type": "CustomImage", "m_MultiStatus": { "on": "shapes/circle", "off": null } } ] },
                           { "name": "b", "components": [ { "type": "CustomImage" } ] } ] }
            """;
        CustomImage[] images = [.. SceneFile.Parse(Scene, "images").Build(m_Stage.Loop.World).Select(o => o.GetComponent<CustomImage>()!)];
        images[0].ChangeStatus("on");
        Assert.Equal("circle", images[0].Sprite!.Name);
        // A status stored with null counts as present: it removes the sprite without a message,
        // unlike a name that isn't stored.
        images[0].ChangeStatus("off");
        Assert.Null(images[0].Sprite);
        // Names are matched with their case, so "On" isn't found.
        Assert.Equal(
            [true, false, false], [images[0].ContainsStatus("off"), images[0].ContainsStatus("On"), images[1].ContainsStatus("on")]);
        Assert.Empty(m_Log);

        // An empty name is reported just like null.
        images[0].ChangeStatus("");
        images[1].ChangeStatus("on");
        Assert.False(images[0].ContainsStatus(null));
        // Once destroyed, the image ignores both calls silently, which is why the list below holds
        // three messages and not five.
        images[0].Owner.DestroyNow();
        images[0].ChangeStatus(null);
        Assert.False(images[0].ContainsStatus(null));
        Assert.Equal(
            [
                "CustomImage ChangeStatus fail. name is null",
                "CustomImage ChangeStatus fail. Not found status: on",
                "CustomImage ContainsStatus fail. name is null",
            ],
            m_Log);
    }

    [Fact]
    public void ADestroyedImageThatWasNeverActiveIsInert()
    {
        const string Scene = """
            { "objects": [ { "name": "a", "active": false,
                             "components": [ { "type": "CustomImage", "m_MultiStatus": { "on": "shapes/circle" } } ] } ] }
            """;
        CustomImage image = SceneFile.Parse(Scene, "image").Build(m_Stage.Loop.World)[0].GetComponent<CustomImage>()!;
        // The object was built inactive and never enabled, so destroying it must work without that
        // step. Even the unknown name "off" is then passed over without a message.
        image.Owner.DestroyNow();
        image.ChangeStatus("on");
        image.ChangeStatus("off");
        Assert.Equal((null, false, 0), (image.Sprite, image.ContainsStatus("on"), m_Log.Count));
    }

    [Fact]
    public void TouchesThatBeginBesideTheAreaAreToldOnceAFrame()
    {
        CustomOutOfBoundPointerDownTrigger trigger = m_Stage.Add<CustomOutOfBoundPointerDownTrigger>("trigger", new Rect(50, 50, 100, 100));
        int told = 0;
        trigger.OnDownEvent.AddListener(() => told++);

        // Only where a touch begins matters: this one starts inside and leaves, so nothing is
        // told, and its single message comes from the press.
        m_Stage.Press(100, 100);
        m_Stage.Move(10, 10);
        m_Stage.Release(10, 10);
        Assert.Equal((0, 1), (told, m_Log.Count));

        // The first touch is inside and the second outside, which tells the listener and ends the
        // check for this frame. The third is outside too but leaves no message.
        m_Stage.Send(
            InputEvent.PointerDown(new Vector2(60, 60), 0),
            InputEvent.PointerDown(new Vector2(1, 2), 1),
            InputEvent.PointerDown(new Vector2(3, 4), 2));
        m_Stage.Frame();
        Assert.Equal(1, told);
        Assert.Equal(["是否在区域内=True, touchPos=<60, 60>", "是否在区域内=False, touchPos=<1, 2>"], m_Log[1..]);
    }

    [Fact]
    public void AGraphicOfNothingBlocksThePointerWithoutBeingPainted()
    {
        CustomButton button = m_Stage.Add<CustomImage>("button", new Rect(0, 0, 100, 100)).Owner.AddComponent<CustomButton>();
        int clicks = 0;
        button.OnClick.AddListener(() => clicks++);
        m_Stage.Frame();
        m_Stage.Paint();
        long painted = m_Stage.Loop.Ui.PaintedGraphics;

        // It covers the left half of the button, so the click at 25 is caught and only the one at
        // 75 gets through.
        CustomNoneGraphic nothing = m_Stage.Add<CustomNoneGraphic>("nothing", new Rect(0, 0, 50, 100));
        m_Stage.Frame();
        m_Stage.Click(25, 50);
        m_Stage.Click(75, 50);
        Assert.Equal((1, "#ffffff"), (clicks, m_Stage.Pixel(150, 50)));
        nothing.RaycastTarget = false;
        m_Stage.Click(25, 50);
        Assert.Equal(2, clicks);
        // The count was read after the first paint; that it is unchanged shows that the added
        // graphic never caused or joined a paint.
        Assert.Equal(painted, m_Stage.Loop.Ui.PaintedGraphics);
    }

    private void Note(ConsoleMessage message) => m_Log.Add(message.Text);
}
