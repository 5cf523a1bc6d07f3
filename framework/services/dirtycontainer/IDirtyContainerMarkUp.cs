namespace zorv.dirtycontainer;

/// <summary>The way up a change-tracked tree.</summary>
public interface IDirtyContainerMarkUp
{
    /// <summary>Reports that the element under <paramref name="key"/> changed; null stands for the node itself.</summary>
    void MarkDirtyUp(object? key);
}
