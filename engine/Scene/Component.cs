namespace Engine;

/// <summary>
/// A piece of behaviour on a scene object. Its steps run in this order: creation (once, when the object is first
/// active), enable, start (once, before its first frame), frame and late frame, disable, destruction.
/// </summary>
public abstract class Component : EngineObject
{
    private bool m_Enabled = true;
    private bool m_IsInCreation;
    private bool m_IsGoing;
    private List<Routine>? m_Routines;

    public SceneObject Owner { get; internal set; } = null!;

    public override string Name
    {
        get => Owner?.Name ?? "";
        set => Owner.Name = value;
    }

    public Transform Transform => Owner.Transform;

    public World World => Owner.World;

    public GameLoop Loop => Owner.World.Loop;

    public FrameTime Time => Owner.World.Loop.Time;

    public bool Enabled
    {
        get => m_Enabled;
        set
        {
            if (m_Enabled == value)
            {
                return;
            }

            m_Enabled = value;
            if (value)
            {
                TryEnable();
            }
            else
            {
                TryDisable();
            }
        }
    }

    public bool IsActiveAndEnabled => m_Enabled && Owner.ActiveInHierarchy && !IsDestroyed;

    internal bool IsCreated { get; private set; }

    /// <summary>Between its enable and disable steps.</summary>
    internal bool IsRunning { get; private set; }

    /// <summary>How often it was enabled; used to recognise entries left from before it was last disabled.</summary>
    internal int RunCount { get; private set; }

    /// <summary>Whether its start step has run, or there is none.</summary>
    internal bool IsStarted { get; set; }

    public T? GetComponent<T>() where T : class => Owner.GetComponent<T>();

    /// <summary>Starts an asynchronous routine that ends with this component, and when its object is hidden.</summary>
    public Routine StartRoutine(Func<CancellationToken, Task> body)
    {
        ObjectDisposedException.ThrowIf(IsDestroyed, this);
        m_Routines ??= [];
        m_Routines.RemoveAll(static r => r.IsDone);
        var routine = new Routine();

        // Listed before it starts: its synchronous first part may hide this very object.
        m_Routines.Add(routine);
        routine.Start(body);
        return routine;
    }

    public override void Destroy() => World.DestroyLater(this);

    protected virtual void OnCreate()
    {
    }

    protected virtual void OnEnable()
    {
    }

    protected virtual void OnStart()
    {
    }

    protected virtual void OnFrame()
    {
    }

    protected virtual void OnLateFrame()
    {
    }

    protected virtual void OnDisable()
    {
    }

    internal void TryCreate()
    {
        if (!IsCreated && Owner.ActiveInHierarchy && !IsDestroyed)
        {
            IsCreated = true;
            m_IsInCreation = true;
            LifeCycle.Guard(this, static c => c.OnCreate());
            m_IsInCreation = false;
        }
    }

    internal void TryEnable()
    {
        if (!IsRunning && IsCreated && !m_IsInCreation && !m_IsGoing && IsActiveAndEnabled)
        {
            IsRunning = true;
            RunCount++;
            World.Steps.Add(this);
            LifeCycle.Guard(this, static c => c.OnEnable());
        }
    }

    internal void TryDisable()
    {
        if (IsRunning)
        {
            IsRunning = false;
            LifeCycle.Guard(this, static c => c.OnDisable());
        }
    }

    internal void StopRoutines()
    {
        if (m_Routines is not { } routines)
        {
            return;
        }

        // A routine's clean-up may start another routine.
        m_Routines = null;
        foreach (Routine routine in routines)
        {
            LifeCycle.Guard(routine, static r => r.Stop());
        }
    }

    internal void RunStart()
    {
        IsStarted = true;
        LifeCycle.Guard(this, static c => c.OnStart());
    }

    internal void RunFrame() => OnFrame();

    internal void RunLateFrame() => OnLateFrame();

    internal void DestroyNow()
    {
        m_IsGoing = true;
        TryDisable();
        StopRoutines();
        Release(notify: IsCreated);

        // OnDestroy may have started another routine.
        StopRoutines();
        Owner.Remove(this);
    }
}
