using System.Numerics;

namespace Engine;

/// <summary>Where an object is, relative to its parent, and what hangs below it.</summary>
public class Transform : Component
{
    private readonly List<Transform> m_Children = [];

    [Stored("position")]
    private Vector3 m_LocalPosition;

    [Stored("rotation")]
    private Quaternion m_LocalRotation = Quaternion.Identity;

    [Stored("scale")]
    private Vector3 m_LocalScale = Vector3.One;

    private Matrix4x4 m_LocalToWorld;

    // While set, it is set for all below too.
    private bool m_IsStale = true;

    public Transform? Parent { get; private set; }

    public IReadOnlyList<Transform> Children => m_Children;

    /// <summary>The place among its brothers; later ones are drawn above earlier ones.</summary>
    public int SiblingIndex
    {
        get => Parent?.m_Children.IndexOf(this) ?? World.IndexOfRoot(Owner);
        set
        {
            if (Parent != null)
            {
                Parent.m_Children.Remove(this);
                Parent.m_Children.Insert(Math.Clamp(value, 0, Parent.m_Children.Count), this);
            }
            else
            {
                World.MoveRoot(Owner, value);
            }

            MarkChanged();
        }
    }

    public virtual Vector3 LocalPosition
    {
        get => m_LocalPosition;
        set
        {
            m_LocalPosition = value;
            MarkChanged();
        }
    }

    public Quaternion LocalRotation
    {
        get => m_LocalRotation;
        set
        {
            m_LocalRotation = value;
            MarkChanged();
        }
    }

    public Vector3 LocalScale
    {
        get => m_LocalScale;
        set
        {
            m_LocalScale = value;
            MarkChanged();
        }
    }

    public Matrix4x4 LocalToWorld
    {
        get
        {
            if (m_IsStale)
            {
                Matrix4x4 local = Matrix4x4.CreateScale(m_LocalScale) * Matrix4x4.CreateFromQuaternion(m_LocalRotation);
                local.Translation = LocalPosition;
                m_LocalToWorld = Parent == null ? local : local * Parent.LocalToWorld;
                m_IsStale = false;
            }

            return m_LocalToWorld;
        }
    }

    public Matrix4x4 WorldToLocal => Matrix4x4.Invert(LocalToWorld, out Matrix4x4 inverse) ? inverse : default;

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        set => LocalPosition = Parent == null ? value : Vector3.Transform(value, Parent.WorldToLocal);
    }

    public Quaternion Rotation
    {
        get => Parent == null ? m_LocalRotation : Parent.Rotation * m_LocalRotation;
        set => LocalRotation = Parent == null ? value : Quaternion.Inverse(Parent.Rotation) * value;
    }

    public void SetAsLastSibling() => SiblingIndex = int.MaxValue;

    public void SetParent(Transform? parent, bool keepWorldPlacement = true)
    {
        if (parent == Parent)
        {
            return;
        }

        for (Transform? above = parent; above != null; above = above.Parent)
        {
            if (above == this)
            {
                throw new ArgumentException($"{Owner.Name} can't hang below itself.", nameof(parent));
            }
        }

        Matrix4x4 before = keepWorldPlacement ? LocalToWorld : default;
        Detach();
        Parent = parent;
        if (parent != null)
        {
            World.RemoveRoot(Owner);
            parent.m_Children.Add(this);
        }
        else
        {
            World.AddRoot(Owner);
        }

        if (keepWorldPlacement && Matrix4x4.Decompose(before * (parent?.WorldToLocal ?? Matrix4x4.Identity), out Vector3 scale, out Quaternion rotation, out Vector3 position))
        {
            m_LocalScale = scale;
            m_LocalRotation = rotation;
            LocalPosition = position;
        }

        MarkChanged();
        OnParentChanged();
        World.RefreshActive(Owner);
    }

    /// <summary>Finds an object below this one by the names on the way to it, joined by "/".</summary>
    public Transform? Find(string path)
    {
        Transform? found = this;
        foreach (string name in path.Split('/'))
        {
            found = found.m_Children.Find(c => c.Owner.Name == name);
            if (found == null)
            {
                return null;
            }
        }

        return found;
    }

    internal void TakeOver(Transform old)
    {
        m_LocalPosition = old.m_LocalPosition;
        m_LocalRotation = old.m_LocalRotation;
        m_LocalScale = old.m_LocalScale;
        Parent = old.Parent;
        if (Parent != null)
        {
            Parent.m_Children[Parent.m_Children.IndexOf(old)] = this;
        }

        foreach (Transform child in old.m_Children)
        {
            child.Parent = this;
            m_Children.Add(child);
        }

        old.m_Children.Clear();
        old.Release(notify: false);
        m_IsStale = false;
        MarkChanged();
    }

    internal void Detach()
    {
        Parent?.m_Children.Remove(this);
        Parent = null;
    }

    /// <summary>To be called after a change of anything that decides where this object or those below it are.</summary>
    protected void MarkChanged()
    {
        MarkStale();
        World.OnTransformChanged(this);
    }

    protected virtual void OnParentChanged()
    {
    }

    private void MarkStale()
    {
        if (m_IsStale)
        {
            return;
        }

        m_IsStale = true;
        foreach (Transform child in m_Children)
        {
            child.MarkStale();
        }
    }
}
