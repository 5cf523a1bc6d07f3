using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Reflection;
using Engine.Assets;

namespace Engine;

/// <summary>A named thing in the world: a place (its transform) and the components that make it what it is.</summary>
public sealed class SceneObject : EngineObject
{
    private static readonly ConcurrentDictionary<Type, Type[]> s_Companions = new();

    private readonly List<Component> m_Components = [];
    private bool m_IsGoing;

    /// <summary>Makes an active object at the top of the main loop's world.</summary>
    public SceneObject(string name, params ReadOnlySpan<Type> components)
        : this(GameLoop.Main.World, name, active: true)
    {
        Transform.TryCreate();
        Transform.TryEnable();
        foreach (Type component in components)
        {
            AddComponent(component);
        }
    }

    internal SceneObject(World world, string name, bool active, SharedAsset? origin = null)
    {
        World = world;
        Origin = origin;
        origin?.Hold();
        Name = name;
        ActiveSelf = active;
        ActiveInHierarchy = active;
        Transform = (Transform)Attach(typeof(Transform));
        world.AddRoot(this);
    }

    public World World { get; }

    public Transform Transform { get; private set; }

    public int Layer { get; set; }

    /// <summary>The object's own switch; it is only active when all its parents are too.</summary>
    public bool ActiveSelf { get; private set; }

    public bool ActiveInHierarchy { get; internal set; }

    public IReadOnlyList<Component> Components => m_Components;

    /// <summary>The scene file that it, or its original, was built from. Holding it keeps the scene's assets loaded.</summary>
    internal SharedAsset? Origin { get; }

    internal bool IsKept { get; private set; }

    public void SetActive(bool active)
    {
        if (ActiveSelf != active && !m_IsGoing)
        {
            ActiveSelf = active;
            World.RefreshActive(this);
        }
    }

    /// <summary>Turns the object's own switch on without running any step.</summary>
    internal void MarkActive() => ActiveSelf = true;

    /// <summary>Lets a top object outlive the loading of the next scene.</summary>
    public void KeepOnSceneChange() => IsKept = true;

    public T AddComponent<T>() where T : Component => (T)AddComponent(typeof(T));

    public Component AddComponent(Type type)
    {
        ObjectDisposedException.ThrowIf(IsDestroyed, this);
        Component component = Attach(type);
        component.TryCreate();
        component.TryEnable();
        return component;
    }

    public T? GetComponent<T>() where T : class
    {
        foreach (Component component in m_Components)
        {
            if (component is T match)
            {
                return match;
            }
        }

        return null;
    }

    public Component? GetComponent(Type type) => m_Components.Find(type.IsInstanceOfType);

    public bool TryGetComponent<T>([NotNullWhen(true)] out T? component) where T : class => (component = GetComponent<T>()) != null;

    public IEnumerable<T> GetComponents<T>() where T : class => [.. m_Components.OfType<T>()];

    /// <summary>The nearest one, on this object or on one above it.</summary>
    public T? GetComponentInParent<T>() where T : class
    {
        for (Transform? t = Transform; t != null; t = t.Parent)
        {
            if (t.Owner.GetComponent<T>() is { } match)
            {
                return match;
            }
        }

        return null;
    }

    public T? GetComponentInChildren<T>(bool includeInactive = false) where T : class =>
        InChildren<T>(includeInactive).FirstOrDefault();

    /// <summary>
    /// Those of this object and of all below it, from the top down, as they are now: the caller may destroy them on the
    /// way.
    /// </summary>
    public IEnumerable<T> GetComponentsInChildren<T>(bool includeInactive = false) where T : class => [.. InChildren<T>(includeInactive)];

    /// <summary>A copy of this object and all below it. References among them point into the copy; others stay as they are.</summary>
    public SceneObject Clone(Transform? parent = null) => SceneCloner.Clone(this, parent);

    public override void Destroy() => World.DestroyLater(this);

    public void DestroyNow()
    {
        if (!m_IsGoing)
        {
            m_IsGoing = true;
            ActiveSelf = false;
            World.RefreshActive(this);
            DestroyAll();
        }
    }

    internal IEnumerable<SceneObject> SelfAndDescendants()
    {
        yield return this;
        foreach (Transform child in Transform.Children)
        {
            foreach (SceneObject below in child.Owner.SelfAndDescendants())
            {
                yield return below;
            }
        }
    }

    internal void Remove(Component component) => m_Components.Remove(component);

    /// <summary>Puts a component on the object, its companions first, without running any step.</summary>
    internal Component Attach(Type type)
    {
        if (type.IsAbstract || !type.IsAssignableTo(typeof(Component)))
        {
            throw new ArgumentException($"{type} is not a component that an object can carry.", nameof(type));
        }

        if (GetComponent(type) != null && type.IsDefined(typeof(AtMostOneAttribute), inherit: true))
        {
            throw new InvalidOperationException($"{Name} has a {type.Name} already, and can have only one.");
        }

        foreach (Type companion in s_Companions.GetOrAdd(type, FindCompanions))
        {
            if (GetComponent(companion) == null)
            {
                Component added = Attach(companion);
                added.TryCreate();
                added.TryEnable();
            }
        }

        if (type.IsAssignableTo(typeof(Transform)) && type.IsInstanceOfType(Transform))
        {
            return Transform;
        }

        var component = (Component)Activator.CreateInstance(type, nonPublic: true)!;
        component.Owner = this;
        if (component is Transform transform)
        {
            Transform old = Transform;
            Transform = transform;
            if (old != null)
            {
                m_Components.Remove(old);
                transform.TakeOver(old);
            }

            m_Components.Insert(0, transform);
        }
        else
        {
            m_Components.Add(component);
        }

        return component;
    }

    private static Type[] FindCompanions(Type type) =>
        [.. type.GetCustomAttributes<RequiresAttribute>(inherit: true).Select(r => r.Component)];

    private IEnumerable<T> InChildren<T>(bool includeInactive) where T : class =>
        SelfAndDescendants().Where(o => includeInactive || o.ActiveInHierarchy).SelectMany(o => o.m_Components.OfType<T>());

    // Destruction steps may add components and children, take some away, and destroy what is already going.
    private void DestroyAll()
    {
        m_IsGoing = true;
        while (m_Components.Count > 1)
        {
            m_Components[1].DestroyNow();
        }

        Release(notify: true);
        Transform.DestroyNow();
        foreach (SceneObject child in Transform.TakeChildren())
        {
            if (child.Transform.Parent == Transform && !child.m_IsGoing)
            {
                child.DestroyAll();
            }
        }

        Transform.Leave();
        Origin?.Release();
    }
}
