namespace zorv.dirtycontainer;

public interface IDirtyContainerVector<T>
{
    T? Get(int key);

    T? Set(int key, T? val);

    int Add(T? val);

    int Size();

    void Clear();

    T? GetValue(EqualCheck<T> eq);

    T? this[int key] { get; }

    IEnumerator<T?> GetEnumerator();

    HashSet<int> TestKeys();
}
