namespace zorv.dirtycontainer;

public interface IDirtyMonitor
{
    void MarkDirty();
}
