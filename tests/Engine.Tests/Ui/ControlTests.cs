/*
 * Drives real controls on a small stage with pointer, wheel and key input, and checks their
 * values, events and layout. Each test builds its own stage, places controls by rectangles whose y
 * grows upwards, runs a frame so that the layout is settled, and then sends input at coordinates
 * worked out from those rectangles. LoggedToggle records the moment of a toggle's effect, so that
 * its order relative to the event can be seen.
 */
using System.Numerics;
using Engine.Input;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class ControlTests
{
    [Fact]
    public void ATogglesEffectComesBeforeItsEventAndGroupsKeepOneOn()
    {
        using var stage = new UiStage();
        ToggleGroup group = stage.Add<ToggleGroup>("group", default);
        var log = new List<string>();
        LoggedToggle[] toggles = [Add("a", 0, true), Add("b", 50, false)];
        stage.Frame();
        // Effects played while the toggles were set up and first shown don't count.
        log.Clear();

        stage.Click(60, 10);
        // The second click hits a toggle that is already on. Its group keeps one on, so this click
        // must add nothing to the log.
        stage.Click(60, 10);
        Assert.Equal(["a False instant False", "a=False", "b True instant False", "b=True"], log);
        Assert.Equal((false, true), (toggles[0].IsOn, toggles[1].IsOn));

        LoggedToggle Add(string name, float x, bool isOn)
        {
            Image image = stage.Add<Image>(name, new Rect(x, 0, 40, 40));
            LoggedToggle toggle = image.Owner.AddComponent<LoggedToggle>();
            toggle.Log = log;
            toggle.SetIsOn(isOn, notify: false);
            toggle.Group = group;
            // Added after the starting state and the group are set, so setting up raises no
            // recorded event.
            toggle.OnValueChanged.AddListener(value => log.Add($"{name}={value}"));
            return toggle;
        }
    }

    [Fact]
    public void SlidersAndBarsFollowThePointerAndTheKeys()
    {
        using var stage = new UiStage();
        Slider slider = stage.Add<Image>("slider", new Rect(0, 0, 120, 20)).Owner.AddComponent<Slider>();
        Image area = stage.Add<Image>("area", new Rect(10, 0, 100, 20), slider);
        slider.HandleRect = stage.Add<Image>("handle", new Rect(-5, 0, 10, 0), area).UiTransform;
        // With the pivot in its middle and no offset, the handle's centre lies on its anchor,
        // which the slider moves along the area.
        slider.HandleRect.Pivot = new Vector2(0.5f);
        slider.HandleRect.AnchoredPosition = default;
        slider.MaxValue = 10;
        slider.WholeNumbers = true;
        var values = new List<float>();
        slider.OnValueChanged.AddListener(values.Add);
        stage.Frame();

        stage.Press(41, 10);
        stage.Move(93, 10);
        stage.Move(500, 10);
        stage.Release(500, 10);
        stage.Send(InputEvent.KeyDown(Key.Left));
        // The area runs from x = 10 to 110 for values 0 to 10. So 41 gives 3.1, rounded to 3, and
        // 93 gives 8.3, rounded to 8; 500 is held at 10, and the key takes one whole step down.
        Assert.Equal([3, 8, 10, 9], values);

        // Held by its edge, the handle follows from the first pixel.
        slider.WholeNumbers = false;
        stage.Press(104, 10);
        stage.Move(102, 10);
        stage.Release(102, 10);
        // At 9 the handle's centre is at x = 100, so it was gripped 4 pixels off centre. Moving to
        // 102 puts the centre at 98, which is (98 - 10) / 100 * 10 = 8.8.
        Assert.Equal(8.8f, slider.Value, 0.001f);

        slider.UiTransform.AnchoredPosition = new Vector2(30, 70);
        slider.SetDirection(SlideDirection.BottomToTop, includeRectLayouts: true);
        // Turning the direction swaps width and height, 120 by 20 becoming 20 by 120, and leaves
        // the position. The value of 8.8 out of 10 now shows as 0.88 on the vertical anchor.
        Assert.Equal((new Vector2(30, 70), new Vector2(20, 120)), (slider.UiTransform.AnchoredPosition, slider.UiTransform.Size));
        Assert.Equal(0.88f, slider.HandleRect.AnchorMin.Y, 0.001f);
    }

    [Fact]
    public void AScrollViewStopsAtItsEndsAndHidesTheBarsThatItDoesNotNeed()
    {
        using var stage = new UiStage();
        ScrollRect view = stage.Add<Image>("view", new Rect(0, 0, 100, 100)).Owner.AddComponent<ScrollRect>();
        Image viewport = stage.Add<Image>("viewport", new Rect(0, 0, 100, 100), view);
        Image content = stage.Add<Image>("content", new Rect(0, 0, 100, 300), viewport);
        // Hung from the top left corner, the content's AnchoredPosition.Y is the distance scrolled
        // down from the top.
        content.UiTransform.AnchorMin = content.UiTransform.AnchorMax = content.UiTransform.Pivot = new Vector2(0, 1);
        content.UiTransform.AnchoredPosition = default;
        Scrollbar bar = stage.Add<Image>("bar", new Rect(90, 0, 10, 100), view).Owner.AddComponent<Scrollbar>();
        (view.Content, view.Viewport, view.Horizontal, view.Movement) =
            (content.UiTransform, viewport.UiTransform, false, ScrollMovement.Clamped);
        (view.VerticalScrollbar, view.VerticalScrollbarVisibility, view.VerticalScrollbarSpacing) =
            (bar, ScrollbarVisibility.AutoHideAndExpandViewport, 2);
        stage.Frame();
        // A third of the 300 units is seen. The viewport gives up the bar's width of 10 and the
        // spacing of 2, which leaves 88.
        Assert.Equal((1, 1 / 3f, 88), (bar.Value, bar.Size, viewport.UiTransform.Size.X));

        // Dragged beyond the end, wheeled, set by the bar.
        stage.Press(50, 10);
        stage.Move(50, 60);
        Assert.Equal(50, content.UiTransform.AnchoredPosition.Y);
        stage.Move(50, 190);
        stage.Move(50, 10);
        // The drag is measured from where it was pressed, not added up from move to move, so
        // coming back to y = 10 gives exactly 0.
        Assert.Equal(0, content.UiTransform.AnchoredPosition.Y);
        stage.Release(50, 10);
        stage.Send(InputEvent.WheelTurn(new Vector2(50, 50), new Vector2(0, -100)));
        // The content can travel 300 - 100 = 200, where the wheel's turn is stopped; the bar
        // counts from the bottom, so this end is 0.
        Assert.Equal((200, 0), (content.UiTransform.AnchoredPosition.Y, bar.Value));
        bar.Value = 0.5f;
        Assert.Equal(100, content.UiTransform.AnchoredPosition.Y);

        // A second finger doesn't pull at what the first one holds, nor does the bar at what is wholly seen.
        stage.Send(
            InputEvent.PointerDown(new(50, 10), 0), InputEvent.PointerMove(new(50, 30), 0),
            InputEvent.PointerDown(new(50, 90), 1), InputEvent.PointerMove(new(50, 10), 1));
        stage.Send(InputEvent.PointerUp(new(50, 10), 1), InputEvent.PointerMove(new(50, 40), 0));
        // The first finger went from y = 10 to 40, which adds 30 to 100. Lifting the second finger
        // in between must not end the first one's drag.
        Assert.Equal(130, content.UiTransform.AnchoredPosition.Y);
        stage.Send(InputEvent.PointerCancel(0));
        content.UiTransform.Size = new Vector2(50, 300);
        content.UiTransform.AnchoredPosition = new Vector2(20, 0);
        bar.Value = 0.5f;
        // The content is now narrower than the viewport, and moving the vertical bar must leave
        // its x of 20 alone.
        Assert.Equal(new Vector2(20, 100), content.UiTransform.AnchoredPosition);

        content.UiTransform.Size = new Vector2(100, 80);
        stage.Frame();
        // At 80 units high everything fits: the bar is hidden, the viewport gets its full width
        // back and the content returns to the top.
        Assert.Equal((false, 100, 0), (bar.Owner.ActiveSelf, viewport.UiTransform.Size.X, content.UiTransform.AnchoredPosition.Y));
    }

    [Fact]
    public void ContentComesToRestAtAnEndBetweenTwoPixels()
    {
        using var stage = new UiStage();
        ScrollRect scroll = stage.Add<ScrollRect>("scroll", new Rect(0, 0, 100, 100));
        scroll.Content = stage.Add<Image>("content", new Rect(0, 0, 100, 50.4f), scroll).UiTransform;
        stage.Frame(seconds: 1);
        int moves = 0;
        // Listening starts only after the first, long frame, so just the movements of a content
        // that should be at rest are counted.
        scroll.OnValueChanged.AddListener(_ => moves++);
        stage.Frame();
        // The space left over is 100 - 50.4 = 49.6, but the content rests on the whole pixel 50.
        // The remaining 0.4 must not set it moving again in each frame.
        Assert.Equal((0, 50), (moves, scroll.Content.AnchoredPosition.Y));
    }

    [Fact]
    public void ADropDownListOpensOverEverythingAndClosesBesideIt()
    {
        using var stage = new UiStage();
        Dropdown dropdown = stage.Add<Image>("dropdown", new Rect(0, 150, 100, 20)).Owner.AddComponent<Dropdown>();
        Image list = stage.Add<Image>("template", new Rect(0, -100, 100, 100), dropdown);
        Image content = stage.Add<Image>("content", new Rect(0, 80, 100, 20), list);
        content.UiTransform.AnchorMin = content.UiTransform.AnchorMax = content.UiTransform.Pivot = new Vector2(0, 1);
        content.UiTransform.AnchoredPosition = default;
        Toggle item = stage.Add<Image>("item", new Rect(0, 0, 100, 20), content).Owner.AddComponent<Toggle>();
        (dropdown.Template, dropdown.ItemText) = (list.UiTransform, stage.Add<Text>("label", new Rect(0, 0, 100, 20), item));
        dropdown.CaptionText = stage.Add<Text>("caption", new Rect(0, 0, 100, 20), dropdown);
        dropdown.Options.AddRange(["甲", "乙", "丙"]);
        dropdown.RefreshShownValue();
        list.Owner.SetActive(false);
        int clicksBehind = 0;
        // Made after the drop-down and reaching up to y = 140, this button lies where the open
        // list will be, so a click that the list lets through would be counted.
        Button behind = stage.Add<Image>("behind", new Rect(0, 0, 200, 140)).Owner.AddComponent<Button>();
        behind.OnClick.AddListener(() => clicksBehind++);
        stage.Frame();

        stage.Click(50, 160);
        stage.Frame();
        Assert.Equal(
            ["甲", "乙", "丙"],
            stage.Loop.World.Find("Canvas/Dropdown List/content")!.GetComponentsInChildren<Text>().Select(t => t.Text));
        // The list hangs down from y = 150 in rows of 20, so 120 falls into the second row, from
        // 110 to 130.
        stage.Click(50, 120);
        Assert.Equal((1, "乙", false, 0), (dropdown.Value, dropdown.CaptionText.Text, dropdown.IsOpen, clicksBehind));

        stage.Click(50, 160);
        // A click beside the list only closes it; the same click again then reaches the button
        // behind.
        stage.Click(150, 50);
        Assert.Equal((1, false, 0), (dropdown.Value, dropdown.IsOpen, clicksBehind));
        stage.Click(150, 50);
        Assert.Equal(1, clicksBehind);

        stage.Click(50, 160);
        stage.Send(InputEvent.KeyDown(Key.Escape));
        Assert.False(dropdown.IsOpen);
    }

    [Fact]
    public void KeysLeadToTheNearestControlInTheirDirection()
    {
        using var stage = new UiStage();
        Button[] buttons = [.. new[] { (0, 0), (60, 0), (120, 0), (60, 60), (125, 70) }
            .Select((place, i) => stage.Add<Button>($"{i}", new Rect(place.Item1, place.Item2, 40, 40)))];
        buttons[1].Interactable = false;
        var clicked = new List<string>();
        Array.ForEach(buttons, b => b.OnClick.AddListener(() => clicked.Add(b.Name)));
        stage.Loop.Ui.Selection.Select(buttons[0].Owner);

        // From 0, Right passes over the disabled 1 to 2, Up leads to 4, Left to 3 and Left again
        // to 0. Nothing lies below 0, so Down changes nothing and the last Enter clicks 0.
        foreach (Key key in new[] { Key.Right, Key.Enter, Key.Up, Key.PadConfirm, Key.Left, Key.Space, Key.Left, Key.Down, Key.Enter })
        {
            stage.Send(InputEvent.KeyDown(key));
        }

        // A key that is held down repeats, and must not click again.
        stage.Send(InputEvent.KeyDown(Key.Enter, isRepeat: true));
        Assert.Equal(["2", "4", "3", "0"], clicked);

        // The keyboard isn't lost to a named control that is hidden, nor to one on a canvas that nobody sees.
        (buttons[0].Navigation.Mode, buttons[0].Navigation.Right) = (NavigationMode.Explicit, buttons[2]);
        buttons[2].Owner.SetActive(false);
        Assert.Null(buttons[0].FindNext(NavigationDirection.Right));
        stage.Canvas.Enabled = false;
        Assert.Null(buttons[3].FindNext(NavigationDirection.Right));
    }

    [Theory]
    [InlineData("Slider", 0)]
    [InlineData("Scrollbar", 0)]
    [InlineData("Scroll", 0)]
    [InlineData("Scroll", 1e-20f)]
    public void ADragOverAControlThatHasShrunkToNothingChangesNothing(string name, float scale)
    {
        using var stage = new UiStage();
        SceneObject page = ControlsPage.Build(stage);
        stage.Frame();
        var control = (UiTransform)page.SelfAndDescendants().Single(o => o.Name == name).Transform;
        Vector2 middle = control.ScreenCenter;
        stage.Press(middle.X, middle.Y);
        stage.Move(middle.X + 10, middle.Y + 10);
        // Taken when the drag is already under way, so that only the movement after the shrinking
        // is judged.
        object? before = State();

        control.LocalScale = new Vector3(scale);
        stage.Move(middle.X + 20, middle.Y + 20);
        Assert.Equal(before, State());

        // A component that isn't there gives null, which passes on to the next kind. The values
        // are boxed, and Assert.Equal compares them by value.
        object? State() => (object?)control.GetComponent<Slider>()?.Value
            ?? (object?)control.GetComponent<Scrollbar>()?.Value
            ?? control.GetComponent<ScrollRect>()!.Content!.AnchoredPosition;
    }

    private sealed class LoggedToggle : Toggle
    {
        /// <summary>
        /// Null until the test sets it, so an effect played while the component is being added is
        /// left out.
        /// </summary>
        public List<string>? Log { get; set; }

        protected override void PlayEffect(bool instant)
        {
            base.PlayEffect(instant);
            Log?.Add($"{Name} {IsOn} instant {instant}");
        }
    }
}
