using zorv.utils;

namespace zorv.dirtycontainer;

/// <summary>A node of at most 64 numbered elements, whose marks fit one word.</summary>
public abstract class DirtyContainerMarkVector64 : IDirtyContainerMark
{
    public IDirtyContainerMarkUp? parent;
    public object? idxInParent;

    protected ulong status_0;

    protected DirtyContainerMarkVector64()
    {
    }

    public virtual void Init(IDirtyContainerMarkUp? parent, object? idxInParent)
    {
        Args.Verify(this.parent is null && this.idxInParent is null, "dirty container mark vector init paramter error");
        this.parent = parent;
        this.idxInParent = idxInParent;
    }

    public virtual void Uninit()
    {
        parent = null;
        idxInParent = null;
    }

    public abstract void MarkAllDirty();

    public virtual bool IsAllDirty() => status_0 == ulong.MaxValue;

    public virtual bool IsAttached() => parent is not null;

    public abstract void ClearDirty();

    public virtual void MarkDirtyUp(object? key)
    {
        if (key is not null && !SetDirty((int)key))
        {
            return;
        }

        parent?.MarkDirtyUp(idxInParent);
    }

    public void MarkStatusDirty() => status_0 = ulong.MaxValue;

    /// <returns>Whether the mark was clean before.</returns>
    public bool SetDirty(int idx)
    {
        bool clean = !IsDirty(idx);
        status_0 |= 1UL << idx;
        return clean;
    }

    public bool IsDirty(int idx)
    {
        Args.Verify(idx is >= 0 and < 64, "param error");
        return (status_0 & (1UL << idx)) != 0;
    }

    protected void ClearStatusDirty() => status_0 = 0;
}
