/*
 * Plays the hand-baked animations on an AnimationState and checks what it tells its listeners, in
 * which order, and which frames and fade shares it reports. The constructor hooks up the state's
 * events, so that notices land in m_Told as "what:animation" and animation events as their bare
 * names. Run turns a short script into SetAnimation, ClearTrack and Update calls, cutting the
 * seconds into frames of a given rate. State and list are shared by all steps of a test, so a test
 * that runs several scripts empties the list in between.
 */
using System.Globalization;
using Skeleton.Gpu;

namespace Render.Tests.Instancing;

public sealed class AnimationStateTests : IDisposable
{
    private readonly PipelineStage m_Stage = new();
    private readonly AnimationState m_State = new(HandBaked.Asset().GetSkeletonGpuData()!);
    private readonly List<string> m_Told = [];

    public AnimationStateTests()
    {
        m_State.Start += entry => Note("start", entry);
        m_State.Interrupt += entry => Note("interrupt", entry);
        m_State.End += entry => Note("end", entry);
        m_State.Dispose += entry => Note("dispose", entry);
        m_State.Complete += entry => Note("complete", entry);
        m_State.Event += (_, e) => m_Told.Add(e.name);
    }

    /// <summary>A script sets animations, with * to loop, and lets seconds pass.</summary>
    public static TheoryData<string, string> Timelines => new()
    {
        { "walk* 2.2", "a b c d a complete:walk b c d a complete:walk" },
        { "walk 3", "a b c d complete:walk" },
        { "hit* 1.2", "x complete:hit x complete:hit" },
        { "walk* 0.5 hit 1", "a b interrupt:walk end:walk dispose:walk x complete:hit" },
        { "walk* 0.9 still 0.6", "a b interrupt:walk complete:still end:walk dispose:walk" },
        { "walk* 0.1 still hit 0.2", "a interrupt:walk interrupt:still end:still dispose:still" },
        { "hit 0.1 walk 0.1 still 1", "interrupt:hit a interrupt:walk complete:still end:walk dispose:walk" },
        { "walk* 0.1 empty nothing 0.2", "a b" },
        { "walk* 0.1 clear 1 hit 0.3", "a x" },
    };

    public void Dispose() => m_Stage.Dispose();

    [Theory]
    [MemberData(nameof(Timelines))]
    public void ATimelineTellsTheSameAtAnyFrameRate(string script, string transcript)
    {
        // What happens in the same frame comes in a fixed order, so the slow run may tell it in another.
        string[] expected = transcript.Split(' ');
        foreach (int rate in new[] { 60, 7 })
        {
            Run(script, rate);
            // Event names have no colon and notices have one, so each kind is checked in its own
            // order.
            Assert.Equal(expected.Where(told => !told.Contains(':')), m_Told.Where(told => !told.Contains(':')));
            Assert.Equal(expected.Where(told => told.Contains(':')), m_Told.Where(told => told.Contains(':')));
            m_Told.Clear();
            // The next rate uses the same state. Clearing the track tells nothing, so the list
            // stays empty for it.
            m_State.ClearTrack();
        }
    }

    [Fact]
    public void OneUpdateTellsEndThenEventsThenComplete()
    {
        // Without a fade the old entry ends in the very next update, which puts its end and the
        // new entry's events into one call.
        m_State.defaultMixDuration = 0;
        Run("hit 0.1 walk*", 10);
        m_State.Update(1.1f);

        Assert.Equal("interrupt:hit end:hit dispose:hit a b c d a complete:walk", string.Join(' ', m_Told));
    }

    [Fact]
    public void LoopsShorterThanAFrameLoseNoEventsAndAnAbsurdStepEnds()
    {
        Run("buzz* 1.005", 7);
        // A loop of "buzz" takes 1/16 second, so 1.005 seconds hold 16 of them, and a frame of 1/7
        // second spans more than two.
        Assert.Equal(16, m_Told.Count(told => told == "z"));

        // This step would hold 16 billion loops; the bounded count shows that catching up is cut
        // short.
        m_State.Update(1e9f);
        Assert.InRange(m_Told.Count, 100, 200);
    }

    [Fact]
    public void AnEventAtTheVeryTimeWaitsForTheNextUpdate()
    {
        // The event x lies at exactly 0.25 seconds. An update tells events before its end time,
        // not those at it.
        m_State.SetAnimation("hit", loop: false);
        m_State.Update(0.25f);
        Assert.Empty(m_Told);
        m_State.Update(0.01f);
        Assert.Equal(["x"], m_Told);
    }

    [Theory]
    [InlineData("walk", true, 0.5f, 14.999999f)]
    [InlineData("walk", true, 1.5f, 14.999999f)]
    [InlineData("hit", true, 0.75f, 33.5f)]
    [InlineData("hit", false, 9, 36)]
    [InlineData("still", true, 9, 37)]
    public void TheFrameIsTheTimeDividedByTheInterval(string name, bool loop, float time, float frame)
    {
        // The frame counts from the animation's offset in the whole asset. "hit" starts at 31 with
        // 10 frames a second, so 0.75 looping seconds wrap to 0.25 and give 31 + 2.5 = 33.5;
        // without looping it stays on its last frame, 36.
        TrackEntry entry = m_State.SetAnimation(name, loop)!;
        m_State.Update(time);

        Assert.Equal(frame, entry.curFrame);
    }

    [Fact]
    public void TheOldEntryPlaysOnAtItsOwnPaceUntilTheFadeIsOver()
    {
        TrackEntry old = m_State.SetAnimation("hit", loop: true)!;
        // An entry replaced before any update ends at once, as "still" does in the timelines, so
        // this empty update is needed to have something to fade from.
        m_State.Update(0);
        TrackEntry entry = m_State.SetAnimation("walk", loop: true)!;
        (m_State.timeScale, old.timeScale, entry.mixDuration) = (2, 0.5f, 0.375f);

        m_State.Update(0.125f);
        // The state's scale turns 0.125 seconds into 0.25 for the fade, and the old entry's own
        // scale halves that again: 0.125 seconds at 10 frames a second is 1.25 frames after 31.
        Assert.Equal((32.25f, 0.25f / 0.375f), entry.Mix);
        m_State.Update(0.125f);
        // The share isn't capped here and reaches 4/3; the following update drops the old entry
        // and reports -1 and 1.
        Assert.Equal((33.5f, 0.5f / 0.375f), entry.Mix);
        m_State.Update(0.125f);
        Assert.Equal((-1, 1), entry.Mix);
    }

    [Fact]
    public void AReusedEntryHasNothingOfItsEarlierUse()
    {
        Run("hit 0.1", 10);
        TrackEntry first = m_State.SetAnimation("walk", loop: true)!;
        // This handler belongs to the entry, not the state, and must be gone once the entry is
        // used again.
        first.Event += (_, _) => m_Told.Add("stale");
        Run("0.1 hit 1 clear", 10);
        m_Told.Clear();
        TrackEntry again = m_State.SetAnimation("hit", loop: false)!;

        Assert.Same(first, again);
        Assert.Equal((31, null, null), (again.curFrame, again.mixingFrom, again.mixingTo));
        m_State.Update(0.3f);
        Assert.Equal(["x"], m_Told);
    }

    [Fact]
    public void WhatAHandlerCausesIsToldAfterTheRest()
    {
        m_State.SetAnimation("hit", loop: false)!.Event += (_, _) =>
        {
            m_State.SetAnimation("walk", loop: true);
            m_Told.Add("set");
        };
        m_State.Update(1);

        // The entry's own handler runs before the state's. The interrupt caused inside it waits
        // until x and complete have been told.
        Assert.Equal(["set", "x", "complete:hit", "interrupt:hit"], m_Told);
    }

    [Fact]
    public void AFailingHandlerStopsNothingAndNoEntryIsHandedOutTwice()
    {
        TrackEntry failing = m_State.SetAnimation("hit", loop: false)!;
        // The exception is logged to the stage, while the next handler and the dispose notice
        // still get their turn.
        failing.End += _ => throw new InvalidOperationException("broken");
        failing.End += _ => m_Told.Add("next");
        Run("walk 0.1", 10);

        Assert.Equal(["interrupt:hit", "next", "end:hit", "dispose:hit", "a"], m_Told);
        Assert.Equal(["InvalidOperationException: broken"], m_Stage.Messages);
        Assert.Same(failing, m_State.SetAnimation("hit", loop: false));
        m_State.Update(0);
        Assert.NotSame(failing, m_State.SetAnimation("still", loop: false));
    }

    /// <summary>
    /// Reads the animation's name at the time of the notice, so an entry must still have its
    /// animation even when dispose is told.
    /// </summary>
    private void Note(string what, TrackEntry entry) => m_Told.Add($"{what}:{entry.animation!.name}");

    private void Run(string script, int rate)
    {
        foreach (string step in script.Split(' '))
        {
            if (decimal.TryParse(step, CultureInfo.InvariantCulture, out decimal seconds))
            {
                // Decimal steps keep the sum close to the script's number, and the small limit
                // stops a rounding rest from causing one more update. At 7 frames a second, 0.5
                // seconds become three full steps and a last one of about 0.071.
                for (; seconds > 0.0001m; seconds -= 1m / rate)
                {
                    m_State.Update((float)Math.Min(seconds, 1m / rate));
                }
            }
            else if (step == "clear")
            {
                m_State.ClearTrack();
            }
            else
            {
                m_State.SetAnimation(step.TrimEnd('*'), loop: step.EndsWith('*'));
            }
        }
    }
}
