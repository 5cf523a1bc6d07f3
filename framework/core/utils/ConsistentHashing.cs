namespace zorv.utils;

/// <summary>Maps hashes onto a ring of slots. A node owns the slot of its own hash and the free ones after it.</summary>
public class ConsistentHashing<T>
{
    private readonly T[] slots;

    public ConsistentHashing(T[] nodes, int slotNum)
    {
        Args.Verify(nodes.Length > 0 && slotNum > 0);
        slots = new T[slotNum];
        bool[] owned = new bool[slotNum];
        foreach (T node in nodes)
        {
            int slot = GetIndex(node!.GetHashCode());
            slots[slot] = node;
            owned[slot] = true;
        }

        T? last = slots[Array.LastIndexOf(owned, true)];
        for (int i = 0; i < slotNum; i++)
        {
            if (owned[i])
            {
                last = slots[i];
            }
            else
            {
                slots[i] = last;
            }
        }
    }

    public T GetSlot(int hash) => slots[GetIndex(hash)];

    /// <summary>The share of slots, 0 to 1, that hold equal nodes; 0 for tables of different size.</summary>
    public float Similarity(ConsistentHashing<T> other)
    {
        if (slots.Length != other.slots.Length)
        {
            return 0;
        }

        int equal = slots.Zip(other.slots).Count(pair => EqualityComparer<T>.Default.Equals(pair.First, pair.Second));
        return (float)equal / slots.Length;
    }

    private int GetIndex(int hash) => NumUtil.ToAbs(hash) % slots.Length;
}
