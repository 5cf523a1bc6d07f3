/*
 * Checks GameLoop and what runs on it: phases, awaited work, routines, tweens, game time and
 * delayed destruction. Each test has its own loop, which makes itself GameLoop.Main and the
 * thread's synchronization context, and drives it by hand with RunFrame, whose argument is the
 * frame's length in seconds. Scene objects made in a test join that loop without being told.
 */
using System.Numerics;
using Engine.Graphics;

namespace Engine.Tests.Loop;

public sealed class LoopTests : IDisposable
{
    private readonly GameLoop m_Loop = new();

    /// <summary>
    /// Some tests close the loop themselves, so a second Dispose has to be harmless.
    /// </summary>
    public void Dispose() => m_Loop.Dispose();

    [Fact]
    public void AnAssetThatIsDestroyedLaterLastsTheFrameButNotTheLoop()
    {
        Mesh first = new(), second = new(), third = new();
        bool wasThereToDraw = false;
        // Present runs within the frame, so the mesh must still be alive there although its
        // destruction was asked for before.
        m_Loop.Attach(LoopPhase.Present, () => wasThereToDraw = first.IsAlive());
        GameLoop.DestroyLater(first);
        m_Loop.RunFrame(0);
        Assert.True(wasThereToDraw && first.IsDestroyed);

        // No frame follows, so closing the loop has to destroy the second mesh. The third comes
        // when no loop is left to wait for, and goes at once.
        GameLoop.DestroyLater(second);
        m_Loop.Dispose();
        GameLoop.DestroyLater(third);
        Assert.True(second.IsDestroyed && third.IsDestroyed);
    }

    [Fact]
    public void AwaitedWorkResumesOnTheLoopOnceAFrame()
    {
        int thread = Environment.CurrentManagedThreadId;
        var seen = new List<string>();
        int asked = 0;

        async Task Work()
        {
            await m_Loop.NextFrame();
            seen.Add($"frame {m_Loop.Time.FrameCount}");
            // The condition is asked once in each of the frames 1, 2 and 3, so the third answer is
            // the first true one.
            await m_Loop.Until(() => ++asked == 3);
            seen.Add($"frame {m_Loop.Time.FrameCount}");
            // The task runs on a pool thread; the loop's synchronization context brings the method
            // back to the test's thread.
            await Task.Run(() => Assert.NotEqual(thread, Environment.CurrentManagedThreadId));
            seen.Add(Environment.CurrentManagedThreadId == thread ? "home" : "lost");
        }

        Task work = Work();
        // Keeps running frames while it waits. Blocking on the task instead would hang, as its
        // steps need this thread.
        m_Loop.RunUntil(() => work.IsCompleted);
        Assert.Equal(["frame 1", "frame 3", "home"], seen);
    }

    [Fact]
    public void ARoutineEndsWithItsObjectAndAFaultIsLogged()
    {
        var log = new List<string>();
        void Listen(ConsoleMessage m) => log.Add(m.Text);
        EngineConsole.Written += Listen;
        // Component 0 is the Transform that each object has.
        var component = (Scene.Recorder)new SceneObject("A", typeof(Scene.Recorder)).Components[1];
        bool cleaned = false;
        component.StartRoutine(async stop =>
        {
            try
            {
                await m_Loop.Until(() => false, stop);
            }
            finally
            {
                cleaned = true;
            }
        });
        component.StartRoutine(async _ =>
        {
            await m_Loop.NextFrame();
            throw new InvalidOperationException("broken");
        });
        m_Loop.RunFrame(0.1f);
        // Deactivating the object cancels the waiting routine, whose finally block has run by the
        // time this returns. The cancellation isn't logged; only the other routine's exception is.
        component.Owner.SetActive(false);
        Assert.True(cleaned);
        EngineConsole.Written -= Listen;
        Assert.Equal(["InvalidOperationException: broken"], log);
    }

    [Fact]
    public void ARoutineThatHidesItsOwnObjectIsStopped()
    {
        var obj = new SceneObject("A", typeof(Scene.Recorder));
        bool isStopped = false;
        Routine routine = obj.GetComponent<Scene.Recorder>()!.StartRoutine(async stop =>
        {
            obj.SetActive(false);
            isStopped = stop.IsCancellationRequested;
            await m_Loop.NextFrame(stop);
            // Reached only if the await went on despite the cancelled token, which would turn the
            // result back to false.
            isStopped = false;
        });
        m_Loop.RunFrame(0.1f);
        Assert.True(isStopped);
        Assert.True(routine.IsDone);

        obj.DestroyNow();
        // A component of a destroyed object refuses new routines instead of starting what nothing
        // would stop.
        Assert.Throws<ObjectDisposedException>(() => obj.Transform.StartRoutine(_ => Task.CompletedTask));
    }

    [Fact]
    public void StepsMayDetachThemselvesAndOthersWhileTheirPhaseRuns()
    {
        var seen = new List<string>();
        void Other() => seen.Add("other");
        void Gone() => seen.Add("gone");
        void Once()
        {
            seen.Add("once");
            // This makes a new delegate, but one equal to the attached one, having the same method
            // and target. Detach finds it by that.
            m_Loop.Detach(LoopPhase.Frame, Once);
            // Gone comes later in the same phase and must not run even in this frame, nor may
            // Other be skipped because two steps before it left.
            m_Loop.Detach(LoopPhase.Frame, Gone);
            // A frame can't be run from within a frame.
            Assert.Throws<InvalidOperationException>(() => m_Loop.RunFrame(0.1f));
        }

        m_Loop.Attach(LoopPhase.Frame, Once);
        m_Loop.Attach(LoopPhase.Frame, Gone);
        m_Loop.Attach(LoopPhase.Frame, Other);
        m_Loop.RunFrame(0.1f);
        m_Loop.RunFrame(0.1f);
        Assert.Equal(["once", "other", "other"], seen);
    }

    [Fact]
    public void AClosedLoopCleansUpRunsNothingMoreAndLetsNobodyWait()
    {
        // Kept because the closed loop no longer leaves it as the current context.
        SynchronizationContext context = SynchronizationContext.Current!;
        var seen = new List<string>();
        new SceneObject("A", typeof(Scene.Recorder)).GetComponent<Scene.Recorder>()!.StartRoutine(async stop =>
        {
            try
            {
                await m_Loop.Until(() => false, stop);
            }
            finally
            {
                seen.Add("cleaned");
            }
        });
        using var begun = new ManualResetEventSlim();
        var sending = Task.Run(() =>
        {
            // Tells only that the thread is about to send. The call may come before or after the
            // loop closes, and must end in ObjectDisposedException either way, not block for ever.
            begun.Set();
            context.Send(_ => seen.Add("sent"), null);
        });
        begun.Wait(TestContext.Current.CancellationToken);
        // An exception from a listener must not keep the loop from cleaning up.
        m_Loop.Closing += () => throw new InvalidOperationException("A faulty listener");
        // Closes the loop in the middle of a phase, so the step attached next must not run.
        m_Loop.Attach(LoopPhase.Frame, m_Loop.Dispose);
        m_Loop.Attach(LoopPhase.Frame, () => seen.Add("after"));

        // The frame ends where the loop does.
        m_Loop.RunFrame(0.1f);
        // Work posted to a closed loop is dropped without an exception, unlike work that is sent,
        // whose caller waits.
        m_Loop.Post(() => seen.Add("posted"));

        // GetResult throws the task's own exception, where Wait would wrap it in an
        // AggregateException.
        Assert.Throws<ObjectDisposedException>(() => sending.GetAwaiter().GetResult());
        Assert.Equal(["cleaned"], seen);
        Assert.NotSame(context, SynchronizationContext.Current);
        Assert.Throws<ObjectDisposedException>(() => m_Loop.RunFrame(0.1f));
        using var next = new GameLoop();
        Assert.Same(next, GameLoop.Main);
    }

    [Fact]
    public void ASteadyFrameAllocatesNothing()
    {
        for (int i = 0; i < 100; i++)
        {
            new SceneObject($"{i}", typeof(Mover)).Transform.LocalPosition = Vector3.One;
        }

        // Lasts 1000 seconds, while the 200 frames make only 2, so the tween is active in all
        // measured frames.
        m_Loop.Tweens.Float(0, 1, 1000, _ => { });
        Task wait = m_Loop.Until(() => false);
        // These frames let lists grow and code be compiled, so that the measurement sees only the
        // steady state.
        for (int i = 0; i < 100; i++)
        {
            m_Loop.RunFrame(0.01f);
        }

        // Counts this thread's bytes only, so other tests running in parallel don't disturb it.
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 100; i++)
        {
            m_Loop.RunFrame(0.01f);
        }

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.False(wait.IsCompleted);
    }

    [Fact]
    public void GameTimeFollowsItsScaleAndTweensFollowEitherTime()
    {
        float scaled = 0;
        float real = 0;
        m_Loop.Time.Scale = 0.5f;
        // From 0 to 8 in 8 seconds, the value equals the seconds the tween has seen: 1 at half
        // speed, 2 in real time.
        m_Loop.Tweens.Float(0, 8, 8, v => scaled = v);
        m_Loop.Tweens.Float(0, 8, 8, v => real = v, ignoreTimeScale: true);
        m_Loop.RunFrame(2);
        Assert.Equal(
            (1, 2, 1, 2, 1),
            (m_Loop.Time.Now, m_Loop.Time.UnscaledNow, m_Loop.Time.Delta, m_Loop.Time.UnscaledDelta, m_Loop.Time.FrameCount));
        Assert.Equal((1, 2), (scaled, real));
    }

    /// <summary>
    /// At half time OutCubic gives 1 - 0.5³ = 0.875. OutBack gives 1 - 2.70158 * 0.125 + 1.70158 *
    /// 0.25 = 1.0876975, past its end.
    /// </summary>
    [Theory]
    [InlineData(Ease.Linear, 0.5f)]
    [InlineData(Ease.OutCubic, 0.875f)]
    [InlineData(Ease.OutBack, 1.0876975f)]
    public void ATweenIsHalfWayWhereItsEaseSays(Ease ease, float expected)
    {
        float value = 0;
        m_Loop.Tweens.Float(0, 1, 1, v => value = v, ease);
        m_Loop.RunFrame(0.5f);
        Assert.Equal(expected, value, 5);
    }

    [Fact]
    public void ATweenMovesCompletesAndCanBeKilledWithOrWithoutItsEnd()
    {
        Transform target = new SceneObject("A").Transform;
        m_Loop.Tweens.Scale(target, new Vector3(2), 1, Ease.Linear);
        m_Loop.RunFrame(0.5f);
        Assert.Equal(new Vector3(1.5f), target.LocalScale);

        Tween second = m_Loop.Tweens.Scale(target, new Vector3(3), 1, Ease.OutBack);
        // After 0.6 of its time OutBack stands at about 1.1 of the way, so the scale is beyond 3.
        m_Loop.RunFrame(0.6f);
        Assert.True(target.LocalScale.X > 3);
        // A plain Kill leaves the value where it is; with complete, it jumps to the exact end
        // without another frame.
        second.Kill();
        Assert.NotEqual(3, target.LocalScale.X);
        Tween third = m_Loop.Tweens.Scale(target, new Vector3(4), 1, Ease.OutBack);
        third.Kill(complete: true);
        Assert.Equal(new Vector3(4), target.LocalScale);
        Assert.False(third.IsActive);
    }

    [Fact]
    public void ATweenOfADestroyedObjectEndsWithoutTouchingIt()
    {
        var obj = new SceneObject("A");
        Tween tween = m_Loop.Tweens.Scale(obj.Transform, new Vector3(2), 1, Ease.Linear);
        Tween killed = m_Loop.Tweens.Scale(obj.Transform, new Vector3(2), 1, Ease.Linear);
        // Both tweens count here, so 0 shows that neither the explicit Kill nor the next frame
        // raised Completed.
        int completed = 0;
        tween.Completed += () => completed++;
        killed.Completed += () => completed++;
        obj.DestroyNow();
        killed.Kill(complete: true);
        m_Loop.RunFrame(2);
        Assert.Equal((false, 0, Vector3.One), (tween.IsActive, completed, obj.Transform.LocalScale));
    }

    /// <summary>
    /// Moves in one step and reads the matrix in a later one, so the allocation test covers both
    /// the change and the calculation that follows it.
    /// </summary>
    private sealed class Mover : Component
    {
        protected override void OnFrame() => Transform.LocalPosition += Vector3.UnitX;

        protected override void OnLateFrame() => _ = Transform.LocalToWorld;
    }
}
