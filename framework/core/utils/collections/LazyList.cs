namespace zorv.utils;

/// <summary>
/// A list held by value that allocates nothing before its first element. Copies made after that share the elements.
/// </summary>
public struct LazyList<T>
{
    private static readonly List<T> emptyList = [];

    private List<T>? lst;

    public readonly int Count => lst?.Count ?? 0;

    public readonly T this[int index]
    {
        get => (lst ?? throw new IndexOutOfRangeException())[index];
        set => (lst ?? throw new IndexOutOfRangeException())[index] = value;
    }

    public void Add(T item) => (lst ??= []).Add(item);

    public void Insert(int index, T item) => (lst ??= []).Insert(index, item);

    public readonly void Clear() => lst?.Clear();

    public readonly bool Contains(T item) => lst?.Contains(item) ?? false;

    public readonly bool Remove(T item) => lst?.Remove(item) ?? false;

    public readonly int IndexOf(T item) => lst?.IndexOf(item) ?? -1;

    public readonly void RemoveAt(int index) =>
        (lst ?? throw new ArgumentOutOfRangeException(nameof(index))).RemoveAt(index);

    public readonly List<T>.Enumerator GetEnumerator() => (lst ?? emptyList).GetEnumerator();
}
