namespace Skeleton.Gpu;

/// <summary>A list that exposes its backing array, which only grows.</summary>
internal sealed class GrowingList<T>(int capacity)
{
    private T[] m_Items = new T[capacity];

    public T[] Items => m_Items;

    /// <summary>The array grows to exactly this where it is shorter; entries are left as they are.</summary>
    public int Count
    {
        get;
        set
        {
            if (m_Items.Length < value)
            {
                Array.Resize(ref m_Items, value);
            }

            field = value;
        }
    }

    public Span<T> Span => m_Items.AsSpan(0, Count);
}
