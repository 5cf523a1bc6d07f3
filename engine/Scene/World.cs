using Engine.Assets;

namespace Engine;

/// <summary>All scene objects of a loop.</summary>
public sealed class World
{
    private readonly ObjectList<SceneObject> m_Roots = [];
    private readonly List<EngineObject> m_Destructions = [];
    private int m_SceneLoads;
    private int m_ShownLoad;

    internal World(GameLoop loop) => Loop = loop;

    /// <summary>Raised when an object's place, or that of something above it, may have changed, and when it is shown or hidden.</summary>
    public event Action<Transform>? TransformChanged;

    public GameLoop Loop { get; }

    /// <summary>The objects without a parent, in order.</summary>
    public IReadOnlyList<SceneObject> Roots => m_Roots;

    internal StepLists Steps { get; } = new();

    public IEnumerable<T> FindAll<T>(bool includeInactive = false) where T : class =>
        [.. m_Roots.SelectMany(root => root.GetComponentsInChildren<T>(includeInactive))];

    /// <summary>Finds an object by the names on the way to it, joined by "/".</summary>
    public SceneObject? Find(string path) => Find(m_Roots, path);

    internal static SceneObject? Find(IReadOnlyList<SceneObject> roots, string path)
    {
        string[] names = path.Split('/', 2);
        foreach (SceneObject root in roots)
        {
            if (root.Name == names[0] && (names.Length == 1 ? root : root.Transform.Find(names[1])?.Owner) is { } found)
            {
                return found;
            }
        }

        return null;
    }

    /// <summary>Puts a scene's objects in the place of all that aren't kept; one that can't be built leaves them standing.</summary>
    /// <param name="name">The name of its file in "scenes", downloaded or packaged.</param>
    /// <param name="cancellation">Cancels the load, until the old scene has been replaced.</param>
    /// <exception cref="OperationCanceledException">It was cancelled, or a later request has finished first.</exception>
    public Task LoadScene(string name, CancellationToken cancellation = default)
    {
        int load = ++m_SceneLoads;
        return BuildScene(name, scene =>
        {
            cancellation.ThrowIfCancellationRequested();
            if (load < m_ShownLoad)
            {
                throw new OperationCanceledException($"The scene \"{name}\" came after one that was to follow it.");
            }

            SceneObject[] old = [.. m_Roots.Where(r => !r.IsKept)];
            return scene.Build(this, parent: null, () =>
            {
                m_ShownLoad = load;
                Array.ForEach(old, static o => o.DestroyNow());
            });
        });
    }

    /// <summary>Adds a scene's objects to those that are there, and gives the topmost.</summary>
    /// <param name="name">The name of its file in "scenes", downloaded or packaged.</param>
    public Task<IReadOnlyList<SceneObject>> AddScene(string name) => BuildScene(name, scene => scene.Build(this));

    internal void DestroyLater(EngineObject obj)
    {
        if (!obj.IsDestroyed)
        {
            m_Destructions.Add(obj);
        }
    }

    internal void RunDestructions()
    {
        // What a destruction step destroys in turn goes in the same pass.
        for (int i = 0; i < m_Destructions.Count; i++)
        {
            if (m_Destructions[i] is SceneObject obj)
            {
                obj.DestroyNow();
            }
            else if (m_Destructions[i] is Component component)
            {
                component.DestroyNow();
            }
            else
            {
                m_Destructions[i].Destroy();
            }
        }

        m_Destructions.Clear();
    }

    internal void DestroyAll()
    {
        // OnDestroy may create new objects. They are destroyed too, but the passes are limited, as some respawn every time.
        for (int pass = 0; pass < 10 && m_Roots.Count > 0; pass++)
        {
            foreach (SceneObject root in m_Roots.AsEnumerable().Reverse().ToArray())
            {
                root.DestroyNow();
            }
        }
    }

    internal void OnTransformChanged(Transform transform) => TransformChanged?.Invoke(transform);

    internal void AddRoot(SceneObject obj) => m_Roots.Add(obj);

    internal void RemoveRoot(SceneObject obj) => m_Roots.Remove(obj);

    internal int IndexOfRoot(SceneObject obj) => m_Roots.IndexOf(obj);

    internal void MoveRoot(SceneObject obj, int index) => m_Roots.Move(obj, index);

    /// <summary>Brings the steps of an object and of all below it in line with what is active now.</summary>
    internal void RefreshActive(SceneObject obj)
    {
        bool active = obj.ActiveSelf && (obj.Transform.Parent?.Owner.ActiveInHierarchy ?? true);
        if (active != obj.ActiveInHierarchy)
        {
            List<SceneObject> changed = ListPool<SceneObject>.Take();
            SetActive(obj, active, changed);
            RunActiveSteps(changed, active);
            ListPool<SceneObject>.Return(changed);
            OnTransformChanged(obj.Transform);
        }
    }

    /// <summary>Activates the tops of new objects as one: all are created before the first is enabled.</summary>
    internal void ActivateNew(IEnumerable<SceneObject> tops)
    {
        List<SceneObject> changed = ListPool<SceneObject>.Take();
        foreach (SceneObject top in tops.Where(static t => t.IsAlive()))
        {
            top.MarkActive();
            if (top.Transform.Parent?.Owner.ActiveInHierarchy ?? true)
            {
                SetActive(top, active: true, changed);
            }
        }

        RunActiveSteps(changed, active: true);
        ListPool<SceneObject>.Return(changed);
    }

    private static async Task<IReadOnlyList<SceneObject>> BuildScene(string name, Func<SceneFile, IReadOnlyList<SceneObject>> build)
    {
        // The caller is often a component of the old scene, in the middle of one of its steps.
        await Task.Yield();
        await AssetCatalogs.Initialize();
        var holder = new AssetHolder();
        try
        {
            Task<EngineObject> load = holder.Load(typeof(SceneFile), $"scenes/{name}")
                ?? throw new FileNotFoundException($"There is no scene \"{name}\".");
            return build((SceneFile)await load);
        }
        finally
        {
            holder.Release();
        }
    }

    private static void SetActive(SceneObject obj, bool active, List<SceneObject> changed)
    {
        if (obj.ActiveInHierarchy == active || (active && !obj.ActiveSelf))
        {
            return;
        }

        obj.ActiveInHierarchy = active;
        changed.Add(obj);
        foreach (Transform child in obj.Transform.ChildSpan)
        {
            SetActive(child.Owner, active, changed);
        }
    }

    // Steps may add components and children; what they add runs its own steps at once.
    private static void RunActiveSteps(List<SceneObject> changed, bool active)
    {
        if (!active)
        {
            foreach (SceneObject obj in changed)
            {
                // A step may have shown it again.
                for (int i = 0; i < obj.Components.Count && !obj.ActiveInHierarchy; i++)
                {
                    Component component = obj.Components[i];
                    component.TryDisable();
                    component.StopRoutines();
                }
            }

            return;
        }

        foreach (SceneObject obj in changed)
        {
            for (int i = 0; i < obj.Components.Count; i++)
            {
                obj.Components[i].TryCreate();
            }
        }

        foreach (SceneObject obj in changed)
        {
            for (int i = 0; i < obj.Components.Count; i++)
            {
                obj.Components[i].TryEnable();
            }
        }
    }
}
