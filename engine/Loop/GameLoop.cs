using Engine.Assets;

namespace Engine;

/// <summary>
/// Runs the game frame by frame, always in the same order. It needs no window: whoever drives it says how much time
/// has passed. It belongs to the thread that made it.
/// </summary>
public sealed class GameLoop : IDisposable
{
    private static GameLoop? s_Main;

    private readonly List<Action?>[] m_Steps = [.. Enum.GetValues<LoopPhase>().Select(_ => new List<Action?>())];
    private readonly LoopContext m_Context = new();
    private readonly SynchronizationContext? m_OuterContext = SynchronizationContext.Current;
    private readonly List<Wait> m_Waits = [];
    private bool m_IsInFrame;
    private bool m_IsClosed;

    /// <summary>Makes the loop the main one, and lets awaited work of this thread come back to it.</summary>
    public GameLoop()
    {
        if (s_Main != null)
        {
            throw new InvalidOperationException("There is a main loop already; dispose it first.");
        }

        World = new World(this);
        s_Main = this;
        SynchronizationContext.SetSynchronizationContext(m_Context);
        Attach(LoopPhase.Starts, World.Steps.RunStarts);
        Attach(LoopPhase.Frame, World.Steps.RunFrame);
        Attach(LoopPhase.Continuations, RunWaits);
        Attach(LoopPhase.Continuations, m_Context.Run);
        Attach(LoopPhase.Tweens, () => Tweens.Run(Time));
        Attach(LoopPhase.LateFrame, World.Steps.RunLateFrame);
        Attach(LoopPhase.Destructions, World.RunDestructions);
    }

    public static GameLoop Main => s_Main ?? throw new InvalidOperationException("There is no game loop yet.");

    /// <summary>Raised when the loop ends, before its world goes.</summary>
    public event Action? Closing;

    public World World { get; }

    public FrameTime Time { get; } = new();

    public Tweens Tweens { get; } = new();

    /// <summary>Destroys an asset at the end of the frame, which may still draw with it; at once while the app isn't playing.</summary>
    public static void DestroyLater(EngineObject asset)
    {
        if (AppFacts.IsPlaying && s_Main is { m_IsClosed: false })
        {
            s_Main.World.DestroyLater(asset);
        }
        else
        {
            asset.Destroy();
        }
    }

    /// <summary>Adds a step to a phase of every frame, after those already there.</summary>
    public void Attach(LoopPhase phase, Action step) => m_Steps[(int)phase].Add(step);

    public void Detach(LoopPhase phase, Action step)
    {
        // The phase may be running: its other steps keep their places until the next frame.
        int index = m_Steps[(int)phase].IndexOf(step);
        if (index >= 0)
        {
            m_Steps[(int)phase][index] = null;
        }
    }

    public void RunFrame(float deltaSeconds)
    {
        ObjectDisposedException.ThrowIf(m_IsClosed, this);
        if (m_IsInFrame)
        {
            throw new InvalidOperationException("A step of a frame can't run another frame.");
        }

        m_IsInFrame = true;
        Time.Advance(deltaSeconds);
        foreach (List<Action?> phase in m_Steps)
        {
            phase.RemoveAll(static step => step == null);
            for (int i = 0; i < phase.Count && !m_IsClosed; i++)
            {
                if (phase[i] is { } step)
                {
                    LifeCycle.Guard(step, static s => s());
                }
            }
        }

        m_IsInFrame = false;
    }

    /// <summary>Runs frames of a sixtieth of a second until the condition holds.</summary>
    public void RunUntil(Func<bool> done, int maxFrames = 10000)
    {
        for (int i = 0; !done(); i++)
        {
            if (i == maxFrames)
            {
                throw new TimeoutException($"The condition didn't hold within {maxFrames} frames.");
            }

            RunFrame(1 / 60f);

            // Work on other threads gets a chance: these frames take no time of their own.
            Thread.Sleep(1);
        }
    }

    /// <summary>
    /// Runs a call on the loop's thread, within the current frame or the next. Any thread may post; a closed loop runs
    /// nothing any more.
    /// </summary>
    public void Post(Action call) => m_Context.Post(static state => ((Action)state!)(), call);

    /// <summary>Completes in the next frame.</summary>
    public Task NextFrame(CancellationToken cancellation = default)
    {
        long frame = Time.FrameCount;
        return Until(() => Time.FrameCount > frame, cancellation);
    }

    /// <summary>Completes in the first frame in which the condition holds; it is asked once a frame.</summary>
    public Task Until(Func<bool> condition, CancellationToken cancellation = default)
    {
        var wait = new Wait(condition);
        wait.EndWith(cancellation);
        m_Waits.Add(wait);
        return wait.Task;
    }

    public void Dispose()
    {
        if (m_IsClosed)
        {
            return;
        }

        m_IsClosed = true;
        foreach (Action call in Delegate.EnumerateInvocationList(Closing))
        {
            LifeCycle.Guard(call, static c => c());
        }

        World.DestroyAll();
        World.RunDestructions();
        AssetCatalogs.Reset();
        CodeModules.Reset();
        m_Context.Close();
        s_Main = null;
        SynchronizationContext.SetSynchronizationContext(m_OuterContext);
    }

    private void RunWaits()
    {
        // A continuation may add a new wait, which is then polled in this same frame.
        int kept = 0;
        for (int i = 0; i < m_Waits.Count && !m_IsClosed; i++)
        {
            Wait wait = m_Waits[i];
            if (!wait.TryComplete())
            {
                m_Waits[kept++] = wait;
            }
        }

        m_Waits.RemoveRange(kept, m_Waits.Count - kept);
    }

    private sealed class Wait(Func<bool> condition) : TaskCompletionSource
    {
        private CancellationTokenRegistration m_Cancellation;

        public void EndWith(CancellationToken cancellation) =>
            m_Cancellation = cancellation.UnsafeRegister(static (wait, token) => ((Wait)wait!).TrySetCanceled(token), this);

        public bool TryComplete()
        {
            if (Task.IsCompleted)
            {
                return true;
            }

            try
            {
                if (!condition())
                {
                    return false;
                }
            }
            catch (Exception e)
            {
                m_Cancellation.Dispose();
                return TrySetException(e);
            }

            m_Cancellation.Dispose();
            TrySetResult();
            return true;
        }
    }
}
