namespace zorv.dirtycontainer;

/// <summary>Sits above the root of a change-tracked tree and tells a callback of every report that gets there.</summary>
public class DirtyContainerMarkMonitor(IDirtyContainerMark child, Action notify) : IDirtyContainerMarkUp
{
    public void Init(IDirtyContainerMark? parent, object? idxInParent)
    {
    }

    public void Uninit()
    {
    }

    public void MarkDirtyUp(object? key) => notify();

    public void MarkAllDirty() => child.MarkAllDirty();

    public bool IsAllDirty() => child.IsAllDirty();

    public void ClearDirty() => child.ClearDirty();

    public bool IsAttached() => false;
}
