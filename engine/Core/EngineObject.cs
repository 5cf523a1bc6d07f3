using System.Diagnostics.CodeAnalysis;

namespace Engine;

/// <summary>Anything that the engine owns and can destroy: scene objects, components and assets.</summary>
public abstract class EngineObject
{
    private static int s_LastInstanceId;
    private bool m_IsDestroying;

    /// <summary>Lets caches drop what they have derived from an asset.</summary>
    internal static event Action<EngineObject>? AssetDestroyed;

    public virtual string Name { get; set; } = "";

    public int InstanceId { get; } = Interlocked.Increment(ref s_LastInstanceId);

    public bool IsDestroyed { get; private set; }

    /// <summary>Where it stands in its <see cref="ObjectList{T}"/>.</summary>
    internal int ListSlot { get; set; }

    /// <summary>Assets go at once; scene objects and components at the end of the frame.</summary>
    public virtual void Destroy()
    {
        Release(notify: true);
        AssetDestroyed?.Invoke(this);
    }

    public override string ToString() => $"{Name} ({GetType().Name})";

    private protected void Release(bool notify)
    {
        if (m_IsDestroying)
        {
            return;
        }

        m_IsDestroying = true;
        if (notify)
        {
            LifeCycle.Guard(this, static obj => obj.OnDestroy());
        }

        IsDestroyed = true;
    }

    /// <summary>Runs once, while the object still counts as alive: the place to release what it holds.</summary>
    protected virtual void OnDestroy()
    {
    }
}

public static class EngineObjectExtensions
{
    /// <summary>Whether there is such an object: one that was destroyed counts as missing.</summary>
    public static bool IsAlive([NotNullWhen(true)] this EngineObject? obj) => obj is { IsDestroyed: false };
}
