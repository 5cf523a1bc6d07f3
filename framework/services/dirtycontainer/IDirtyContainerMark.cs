namespace zorv.dirtycontainer;

/// <summary>A node of a change-tracked tree: it hangs under a parent, which knows it by a key.</summary>
public interface IDirtyContainerMark : IDirtyContainerMarkUp
{
    void Init(IDirtyContainerMarkUp? parent, object? idxInParent);

    void Uninit();

    void MarkAllDirty();

    bool IsAllDirty();

    bool IsAttached();

    void ClearDirty();
}
