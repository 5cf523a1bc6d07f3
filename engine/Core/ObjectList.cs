using System.Collections;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// An ordered list with constant-time removal: removing leaves a gap, and all gaps are closed together when the list is next
/// read. Each object stores its own index, so it can be in only one such list.
/// </summary>
internal sealed class ObjectList<T> : IReadOnlyList<T> where T : EngineObject
{
    private readonly List<T?> m_Slots = [];

    // The first used slot. Gaps before it needn't be closed, so repeatedly removing the first item shifts nothing.
    private int m_First;
    private int m_Version;

    public int Count { get; private set; }

    /// <summary>Valid until the list changes.</summary>
    public ReadOnlySpan<T> Items
    {
        get
        {
            if (m_First + Count != m_Slots.Count)
            {
                CloseGaps();
            }

            return CollectionsMarshal.AsSpan(m_Slots)[m_First..]!;
        }
    }

    public T this[int index] => Items[index];

    public void Add(T item)
    {
        if (m_Slots.Count > 2 * Count)
        {
            CloseGaps();
        }

        item.ListSlot = m_Slots.Count;
        m_Slots.Add(item);
        Count++;
        m_Version++;
    }

    public void Remove(T item)
    {
        if (!Holds(item))
        {
            return;
        }

        m_Slots[item.ListSlot] = null;
        Count--;
        m_Version++;
        while (m_Slots.Count > m_First && m_Slots[^1] == null)
        {
            m_Slots.RemoveAt(m_Slots.Count - 1);
        }

        while (m_First < m_Slots.Count && m_Slots[m_First] == null)
        {
            m_First++;
        }
    }

    public void Replace(T item, T by)
    {
        by.ListSlot = item.ListSlot;
        m_Slots[item.ListSlot] = by;
    }

    /// <summary>An index beyond the ends means the first or the last place.</summary>
    public void Move(T item, int index)
    {
        Remove(item);
        Add(item);
        if (index < Count - 1)
        {
            m_Slots.RemoveAt(m_Slots.Count - 1);
            CloseGaps();
            m_Slots.Insert(Math.Max(0, index), item);
            Renumber();
        }
    }

    public int IndexOf(T item) => Items.IsEmpty || !Holds(item) ? -1 : item.ListSlot - m_First;

    public void Clear()
    {
        m_Slots.Clear();
        m_First = Count = 0;
        m_Version++;
    }

    public IEnumerator<T> GetEnumerator()
    {
        int version = m_Version;
        for (int i = 0; i < Count; i++)
        {
            yield return this[i];
            if (version != m_Version)
            {
                throw new InvalidOperationException("The list was changed while it was being read.");
            }
        }
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private bool Holds(T item) => item.ListSlot < m_Slots.Count && m_Slots[item.ListSlot] == item;

    private void CloseGaps()
    {
        m_Slots.RemoveAll(static slot => slot == null);
        m_First = 0;
        Renumber();
    }

    private void Renumber()
    {
        for (int i = 0; i < m_Slots.Count; i++)
        {
            m_Slots[i]!.ListSlot = i;
        }
    }
}
