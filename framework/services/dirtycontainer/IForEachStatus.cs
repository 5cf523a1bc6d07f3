namespace zorv.dirtycontainer;

public interface IForEachStatus<K, V>
{
    void Accept(K idx, bool isDirty, V val);
}
