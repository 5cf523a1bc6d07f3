namespace zorv.dirtycontainer;

public interface IDirtyContainerMap<K, T>
    where K : notnull
{
    T? Remove(K key);

    T? Get(K key);

    T? Set(K key, T? val);

    int Size();

    void Clear();

    T? GetValue(EqualCheck<T> eq);

    T? this[K key] { get; set; }

    ICollection<K> Keys { get; }

    ICollection<T> Values { get; }

    IEnumerator<KeyValuePair<K, T>> GetEnumerator();

    HashSet<K> TestKeys();
}
