using System.Globalization;
using System.Numerics;
using CustomUi;
using Engine;
using Engine.Tests.Ui;
using Engine.Ui;

namespace Ui.Tests.widgets;

public sealed class CustomButtonTests : IDisposable
{
    private readonly UiStage stage = new();
    private readonly CustomButton button;
    private readonly List<string> log = [];

    public CustomButtonTests()
    {
        button = stage.Add<CustomImage>("button", new Rect(0, 0, 100, 100)).Owner.AddComponent<CustomButton>();
        stage.Frame();
    }

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(false, true, 100, "down, up, before, click, after")]
    [InlineData(true, true, 200, "down, up, before, click, after")]
    [InlineData(true, true, 400, "down, start, hold, trigger 0, hold, up, stop")]
    [InlineData(true, false, 400, "down, up, before, after")]
    public void APressIsAClickOrALongPress(bool enableLongPress, bool interactable, int milliseconds, string expected)
    {
        button.enableLongPress = enableLongPress;
        button.Interactable = interactable;
        Listen();
        stage.Press(50, 50);
        for (int passed = 0; passed < milliseconds; passed += 40)
        {
            stage.Frame(0.04f);
        }

        stage.Release(50, 50);
        Assert.Equal(expected, string.Join(", ", log));

        // The swallowed click is the one of this press only.
        log.Clear();
        stage.Click(50, 50);
        Assert.Equal(interactable ? "down, up, before, click, after" : "down, up, before, after", string.Join(", ", log));
    }

    [Fact]
    public void AButtonThatItsOwnPressHidesComesBackInFullSize()
    {
        button.onPointerDown.AddListener(() => button.Owner.SetActive(false));
        stage.Click(50, 50);
        stage.Frame(0.3f);
        button.Owner.SetActive(true);
        Assert.Equal(Vector3.One, button.Transform.LocalScale);
    }

    [Theory]
    // The first frame strictly past each deadline fires, and no frame fires twice.
    [InlineData(CustomButton.LongPressMode.MultipleAccelerate, "0 0.3 0.48 0.54 0.54 0.54 0.6 0.7 0.8 0.9 1")]
    [InlineData(CustomButton.LongPressMode.MultipleConstant, "0 0.3 0.6 0.9")]
    [InlineData(CustomButton.LongPressMode.Single, "0")]
    public void FiringsFollowTheirDeadlines(CustomButton.LongPressMode mode, string deadlines)
    {
        const float Step = 0.01f;
        (button.enableLongPress, button.longPressMode) = (true, mode);
        float started = 0;
        var firings = new List<float>();
        button.longPressTrigger.AddListener(count =>
        {
            Assert.Equal(firings.Count, count);
            firings.Add(stage.Loop.Time.Now - started);
        });
        stage.Press(50, 50);
        started = stage.Loop.Time.Now + button.longPressActiveTime;
        while (stage.Loop.Time.Now < started + 1.015f)
        {
            stage.Frame(Step);
        }

        float[] expected = [.. deadlines.Split(' ').Select(d => float.Parse(d, CultureInfo.InvariantCulture))];
        Assert.Equal(expected.Length, firings.Count);
        for (int i = 0; i < expected.Length; i++)
        {
            // Firings whose deadline has passed already take a frame each.
            Assert.InRange(firings[i], expected[i], expected[i] + (4 * Step));
        }
    }

    [Fact]
    public void WhateverEndsThePressEndsTheLongPressOnce()
    {
        button.enableLongPress = true;
        Listen();
        foreach (Action end in new Action[]
        {
            () => stage.Move(150, 150),
            () => button.enableLongPress = false,
            () => button.Owner.SetActive(false),
        })
        {
            stage.Press(50, 50);
            stage.Frame(0.4f);
            end();
            stage.Release(150, 150);
            stage.Frame(0.4f);
            Assert.Equal(1, log.Count(e => e == "stop"));
            log.Clear();
            button.enableLongPress = true;
            button.Owner.SetActive(true);
        }
    }

    [Fact]
    public void ItShrinksUnderThePointerAndIsItselfAgainAtOnceWhenHidden()
    {
        button.Transform.LocalScale = new Vector3(1);
        stage.Press(50, 50);
        stage.Frame((1 / 12f) - (1 / 60f));
        Assert.Equal(1 - (0.05f * 10 / 12), button.Transform.LocalScale.X, 0.001f);

        // A release before the end starts from where the press would have ended.
        stage.Release(50, 50);
        Assert.InRange(button.Transform.LocalScale.X, 0.95f, 0.97f);
        stage.Frame(0.15f);
        Assert.True(button.Transform.LocalScale.X > 1);
        stage.Press(50, 50);
        button.Enabled = false;
        Assert.Equal(Vector3.One, button.Transform.LocalScale);
    }

    [Fact]
    public void AClickAtItsEdgeCountsThoughTheButtonShrinksAway()
    {
        Listen();
        stage.Press(99, 50);
        stage.Frame(0.2f);
        stage.Move(98, 51);
        stage.Release(98, 51);
        Assert.Equal("down, up, before, click, after", string.Join(", ", log));
    }

    [Fact]
    public void LimitsTheAccelerationAndTurnsNavigationOff()
    {
        Assert.Equal((NavigationMode.None, Transition.None), (button.Navigation.Mode, button.Transition));
        button.multipleAccelerate = 0;
        Assert.Equal(1, button.multipleAccelerate);
        button.multipleAccelerate = 500;
        Assert.Equal(100, button.multipleAccelerate);

        // An interval below nothing fires each frame.
        int firings = 0;
        (button.enableLongPress, button.longPressMode, button.multipleTriggerConstantInterval) =
            (true, CustomButton.LongPressMode.MultipleConstant, -1);
        button.longPressTrigger.AddListener(_ => firings++);
        stage.Press(50, 50);
        stage.Frame(0.4f);
        for (int i = 0; i < 5; i++)
        {
            stage.Frame(0.001f);
        }

        Assert.Equal(5, firings);
    }

    private void Listen()
    {
        button.onPointerDown.AddListener(() => log.Add("down"));
        button.onPointerUp.AddListener(() => log.Add("up"));
        button.onClickBefore.AddListener(() => log.Add("before"));
        button.OnClick.AddListener(() => log.Add("click"));
        button.onClickAfter.AddListener(() => log.Add("after"));
        button.longPressStart.AddListener(() => log.Add("start"));
        button.longPressStop.AddListener(() => log.Add("stop"));
        button.longPressHold.AddListener(_ => log.Add("hold"));
        button.longPressTrigger.AddListener(count => log.Add($"trigger {count}"));
    }
}
