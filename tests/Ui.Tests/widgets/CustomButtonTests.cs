/*
 * Checks how a CustomButton tells clicks from long presses, when a held press fires, and how its
 * size follows the pointer. The constructor puts a button of 100 by 100 on a stage and runs one
 * frame, so that it is laid out before the first press. Tests press, move and release through the
 * stage and let time pass only by frames of a chosen length. Listen writes every event into m_Log,
 * and tests compare that log with the expected order; it must be called once per button, as each
 * call adds another set of listeners.
 */
using System.Globalization;
using System.Numerics;
using CustomUi;
using Engine;
using Engine.Tests.Ui;
using Engine.Ui;

namespace Ui.Tests.widgets;

public sealed class CustomButtonTests : IDisposable
{
    private readonly UiStage m_Stage = new();
    private readonly CustomButton m_Button;
    private readonly List<string> m_Log = [];

    public CustomButtonTests()
    {
        m_Button = m_Stage.Add<CustomImage>("button", new Rect(0, 0, 100, 100)).Owner.AddComponent<CustomButton>();
        m_Stage.Frame();
    }

    public void Dispose() => m_Stage.Dispose();

    [Theory]
    [InlineData(false, true, 100, "down, up, before, click, after")]
    [InlineData(true, true, 200, "down, up, before, click, after")]
    [InlineData(true, true, 400, "down, start, hold, trigger 0, hold, up, stop")]
    [InlineData(true, false, 400, "down, up, before, after")]
    public void APressIsAClickOrALongPress(bool enableLongPress, bool interactable, int milliseconds, string expected)
    {
        // A press that became a long press gives no before, click or after on release. A button
        // that isn't interactable still tells before and after, but gives neither a click nor a
        // long press.
        m_Button.enableLongPress = enableLongPress;
        m_Button.Interactable = interactable;
        Listen();
        m_Stage.Press(50, 50);
        // Rounds up to whole frames of 40 ms: 100 gives three, 200 five and 400 ten. Of those ten,
        // the last two tell a hold.
        for (int passed = 0; passed < milliseconds; passed += 40)
        {
            m_Stage.Frame(0.04f);
        }

        m_Stage.Release(50, 50);
        Assert.Equal(expected, string.Join(", ", m_Log));

        // The swallowed click is the one of this press only.
        m_Log.Clear();
        m_Stage.Click(50, 50);
        Assert.Equal(interactable ? "down, up, before, click, after" : "down, up, before, after", string.Join(", ", m_Log));
    }

    [Fact]
    public void AButtonThatItsOwnPressHidesComesBackInFullSize()
    {
        // The button is switched off from inside its own pointer down event, so the shrinking must
        // not outlive it or be left half done.
        m_Button.onPointerDown.AddListener(() => m_Button.Owner.SetActive(false));
        m_Stage.Click(50, 50);
        m_Stage.Frame(0.3f);
        m_Button.Owner.SetActive(true);
        Assert.Equal(Vector3.One, m_Button.Transform.LocalScale);
    }

    /// <summary>
    /// The accelerating deadlines fit the firing's number times an interval that falls from 0.3 by
    /// 0.06 each time, down to 0.1. So 2 * 0.24 = 0.48 and 3 * 0.18 = 0.54, but 4 * 0.12 = 0.48 and
    /// 5 * 0.1 = 0.5 are already over by then. Those two follow at once and are listed as 0.54 as
    /// well, until 6 * 0.1 = 0.6 takes over.
    /// </summary>
    [Theory]
    // The first frame strictly past each deadline fires, and no frame fires twice.
    [InlineData(CustomButton.LongPressMode.MultipleAccelerate, "0 0.3 0.48 0.54 0.54 0.54 0.6 0.7 0.8 0.9 1")]
    [InlineData(CustomButton.LongPressMode.MultipleConstant, "0 0.3 0.6 0.9")]
    [InlineData(CustomButton.LongPressMode.Single, "0")]
    public void FiringsFollowTheirDeadlines(CustomButton.LongPressMode mode, string deadlines)
    {
        const float Step = 0.01f;
        (m_Button.enableLongPress, m_Button.longPressMode) = (true, mode);
        float started = 0;
        var firings = new List<float>();
        m_Button.longPressTrigger.AddListener(count =>
        {
            // The count handed to the listener starts at 0 and rises by one with each firing.
            Assert.Equal(firings.Count, count);
            firings.Add(m_Stage.Loop.Time.Now - started);
        });
        m_Stage.Press(50, 50);
        // Time zero of the deadlines is the moment the long press becomes active, not the pointer
        // down.
        started = m_Stage.Loop.Time.Now + m_Button.longPressActiveTime;
        // Ends one and a half steps after 1, so that a deadline at 1 still fires and the next one
        // doesn't.
        while (m_Stage.Loop.Time.Now < started + 1.015f)
        {
            m_Stage.Frame(Step);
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
        m_Button.enableLongPress = true;
        Listen();
        // The same button serves all three endings, so each round clears the log and switches the
        // button and its long press on again.
        foreach (Action end in new Action[]
        {
            () => m_Stage.Move(150, 150),
            () => m_Button.enableLongPress = false,
            () => m_Button.Owner.SetActive(false),
        })
        {
            m_Stage.Press(50, 50);
            m_Stage.Frame(0.4f);
            end();
            m_Stage.Release(150, 150);
            // The release and a further 0.4 s come after the ending, so a second stop from either
            // would be counted.
            m_Stage.Frame(0.4f);
            Assert.Equal(1, m_Log.Count(e => e == "stop"));
            m_Log.Clear();
            m_Button.enableLongPress = true;
            m_Button.Owner.SetActive(true);
        }
    }

    [Fact]
    public void ItShrinksUnderThePointerAndIsItselfAgainAtOnceWhenHidden()
    {
        m_Button.Transform.LocalScale = new Vector3(1);
        m_Stage.Press(50, 50);
        // Press itself has run a frame of 1/60 s, so 1/12 s has now passed. At 0.05 in 0.1 s the
        // scale is 1 - 0.0417 = 0.9583.
        m_Stage.Frame((1 / 12f) - (1 / 60f));
        Assert.Equal(1 - (0.05f * 10 / 12), m_Button.Transform.LocalScale.X, 0.001f);

        // A release before the end starts from where the press would have ended.
        m_Stage.Release(50, 50);
        Assert.InRange(m_Button.Transform.LocalScale.X, 0.95f, 0.97f);
        m_Stage.Frame(0.15f);
        // On the way back the button swells past its full size before it settles, so disabling it
        // during the next press has something to undo.
        Assert.True(m_Button.Transform.LocalScale.X > 1);
        m_Stage.Press(50, 50);
        m_Button.Enabled = false;
        Assert.Equal(Vector3.One, m_Button.Transform.LocalScale);
    }

    [Fact]
    public void AClickAtItsEdgeCountsThoughTheButtonShrinksAway()
    {
        Listen();
        // At 95 % about its middle the button would end at 97.5, so both 99 and 98 lie off its
        // shrunken area.
        m_Stage.Press(99, 50);
        m_Stage.Frame(0.2f);
        m_Stage.Move(98, 51);
        m_Stage.Release(98, 51);
        Assert.Equal("down, up, before, click, after", string.Join(", ", m_Log));
    }

    [Fact]
    public void LimitsTheAccelerationAndTurnsNavigationOff()
    {
        Assert.Equal((NavigationMode.None, Transition.None), (m_Button.Navigation.Mode, m_Button.Transition));
        m_Button.multipleAccelerate = 0;
        Assert.Equal(1, m_Button.multipleAccelerate);
        m_Button.multipleAccelerate = 500;
        Assert.Equal(100, m_Button.multipleAccelerate);

        // An interval below nothing fires each frame.
        int firings = 0;
        (m_Button.enableLongPress, m_Button.longPressMode, m_Button.multipleTriggerConstantInterval) =
            (true, CustomButton.LongPressMode.MultipleConstant, -1);
        m_Button.longPressTrigger.AddListener(_ => firings++);
        m_Stage.Press(50, 50);
        // This frame starts the long press without firing; the five short ones after it fire once
        // each.
        m_Stage.Frame(0.4f);
        for (int i = 0; i < 5; i++)
        {
            m_Stage.Frame(0.001f);
        }

        Assert.Equal(5, firings);
    }

    private void Listen()
    {
        m_Button.onPointerDown.AddListener(() => m_Log.Add("down"));
        m_Button.onPointerUp.AddListener(() => m_Log.Add("up"));
        m_Button.onClickBefore.AddListener(() => m_Log.Add("before"));
        m_Button.OnClick.AddListener(() => m_Log.Add("click"));
        m_Button.onClickAfter.AddListener(() => m_Log.Add("after"));
        m_Button.longPressStart.AddListener(() => m_Log.Add("start"));
        m_Button.longPressStop.AddListener(() => m_Log.Add("stop"));
        m_Button.longPressHold.AddListener(_ => m_Log.Add("hold"));
        m_Button.longPressTrigger.AddListener(count => m_Log.Add($"trigger {count}"));
    }
}
