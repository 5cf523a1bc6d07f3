using System.Numerics;

namespace Engine;

/// <summary>Where an object is, relative to its parent, and what hangs below it.</summary>
public class Transform : Component
{
    private readonly ObjectList<Transform> m_Children = [];

    [Stored("position")]
    private Vector3 m_LocalPosition;

    [Stored("rotation")]
    private Quaternion m_LocalRotation = Quaternion.Identity;

    [Stored("scale")]
    private Vector3 m_LocalScale = Vector3.One;

    private Matrix4x4 m_LocalToWorld;

    // Whether the cached world matrix is out of date. If set, it is set on all descendants too.
    private bool m_IsStale = true;

    public Transform? Parent { get; private set; }

    public IReadOnlyList<Transform> Children => m_Children;

    /// <summary>The index among its siblings; later ones are drawn above earlier ones.</summary>
    public int SiblingIndex
    {
        get => Parent?.m_Children.IndexOf(this) ?? World.IndexOfRoot(Owner);
        set
        {
            ThrowIfGone();
            if (Parent != null)
            {
                Parent.m_Children.Move(this, value);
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

    /// <summary>The children as a span, for allocation-free loops that don't add or remove any.</summary>
    internal ReadOnlySpan<Transform> ChildSpan => m_Children.Items;

    public void SetAsLastSibling() => SiblingIndex = int.MaxValue;

    public void SetParent(Transform? parent, bool keepWorldPlacement = true)
    {
        ThrowIfGone();
        parent?.ThrowIfGone();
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

        Matrix4x4 place = keepWorldPlacement ? LocalToWorld : default;
        Quaternion rotation = keepWorldPlacement ? Rotation : default;

        // The old parent's layout changes too.
        World.OnTransformChanged(this);
        Leave();
        Parent = parent;
        if (parent != null)
        {
            parent.m_Children.Add(this);
        }
        else
        {
            World.AddRoot(Owner);
        }

        if (keepWorldPlacement)
        {
            PlaceInWorld(place, rotation);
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
            found = found.m_Children.FirstOrDefault(c => c.Owner.Name == name);
            if (found == null)
            {
                return null;
            }
        }

        return found;
    }

    public override void Destroy() => throw new InvalidOperationException($"{Owner.Name} can't be without a place: destroy the object.");

    /// <summary>Puts this in the place of the transform that the object had.</summary>
    internal void TakeOver(Transform old)
    {
        Vector3 position = old.LocalPosition;
        m_LocalPosition = old.m_LocalPosition;
        m_LocalRotation = old.m_LocalRotation;
        m_LocalScale = old.m_LocalScale;
        Parent = old.Parent;
        if (Parent is { IsDestroyed: false })
        {
            Parent.m_Children.Replace(old, this);
        }

        foreach (Transform child in old.m_Children)
        {
            child.Parent = this;
            m_Children.Add(child);
        }

        old.m_Children.Clear();
        old.Parent = null;
        old.Release(notify: false);
        if (position != Vector3.Zero)
        {
            LocalPosition = position;
        }

        m_IsStale = false;
        MarkChanged();
    }

    /// <summary>Guards operations that would attach live objects to a destroyed or replaced transform.</summary>
    internal void ThrowIfGone()
    {
        if (IsDestroyed)
        {
            throw new ObjectDisposedException(
                Name, Owner.IsDestroyed ? "The object is destroyed." : "The object has another transform now: ask it for that.");
        }
    }

    /// <summary>Takes the object out of its parent's list, or out of the world's. What is destroyed still knows its parent.</summary>
    internal void Leave()
    {
        if (Parent == null)
        {
            World.RemoveRoot(Owner);
        }
        else
        {
            Parent.m_Children.Remove(this);
        }
    }

    /// <summary>Empties the list of children and returns them; their <c>Parent</c> stays set.</summary>
    internal SceneObject[] TakeChildren()
    {
        SceneObject[] children = [.. m_Children.Select(c => c.Owner)];
        m_Children.Clear();
        return children;
    }

    /// <summary>To be called after a change of anything that decides where this object or those below it are.</summary>
    protected internal void MarkChanged()
    {
        if (!Owner.IsDestroyed)
        {
            ThrowIfGone();
        }

        MarkStale();
        World.OnTransformChanged(this);
    }

    protected virtual void OnParentChanged()
    {
    }

    private void PlaceInWorld(Matrix4x4 place, Quaternion rotation)
    {
        if (Parent != null)
        {
            // A parent with scale 0 can't be inverted, so the local placement stays as it is.
            if (!Matrix4x4.Invert(Parent.LocalToWorld, out Matrix4x4 toParent))
            {
                return;
            }

            place *= toParent;
            rotation = Quaternion.Inverse(Parent.Rotation) * rotation;
        }

        // A matrix has several decompositions; prefer the one that keeps the rotation, so that mirrored objects stay mirrored.
        Matrix4x4 turned = place * Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(rotation));
        var scale = new Vector3(turned.M11, turned.M22, turned.M33);
        var rest = new Vector3(turned.M12, turned.M13, turned.M21);
        if (rest.Length() + new Vector3(turned.M23, turned.M31, turned.M32).Length() > 1e-4f * scale.Length() &&
            Matrix4x4.Decompose(place, out Vector3 otherScale, out Quaternion otherRotation, out _))
        {
            (scale, rotation) = (otherScale, otherRotation);
        }

        m_LocalScale = scale;
        m_LocalRotation = rotation;
        LocalPosition = place.Translation;
    }

    private void MarkStale()
    {
        if (m_IsStale)
        {
            return;
        }

        m_IsStale = true;
        foreach (Transform child in ChildSpan)
        {
            child.MarkStale();
        }
    }
}
