using zorv.utils;

namespace zorv.dirtycontainer;

/// <summary>
/// A growable array that records which indices changed since <see cref="ClearDirty"/>, and at which of them
/// a nested node was taken away.
/// </summary>
public class DirtyContainerVector<T> : DirtyContainerMarkVector, IDirtyContainerVector<T>
{
    private static readonly ulong[] status_share_empty = [];

    private readonly List<T?> listDatas = [];
    private ulong rmv_0;
    private ulong[] rmv = status_share_empty;

    // No slot below this index is free.
    private int addIdx;
    private HashSet<int>? testkeys;

    public int SizeLimit { get; set; } = 32767;

    public ValueValidater<T>? ValueValidater { get; set; }

    public virtual T? this[int key] => Get(key);

    /// <summary>Throws on any difference; never returns false. Absent elements at the end do not count.</summary>
    public override bool Equals(object? obj)
    {
        const string failed = "equal check failed";
        Args.Verify(obj is DirtyContainerVector<T>, failed);
        var other = (DirtyContainerVector<T>)obj!;
        for (int i = Math.Max(Size(), other.Size()) - 1; i >= 0; i--)
        {
            Args.Verify(Equals(Get(i), other.Get(i)), failed);
        }

        return true;
    }

    public override int GetHashCode() => 0;

    public override void MarkAllDirty()
    {
        foreach (T? val in listDatas)
        {
            (val as IDirtyContainerMark)?.MarkAllDirty();
        }

        MarkStatusDirty();
        MarkDirtyUp(null);
    }

    /// <summary>Forgets all changes, and the absent elements at the end.</summary>
    public override void ClearDirty()
    {
        int size = listDatas.Count;
        while (size > 0 && listDatas[size - 1] is null)
        {
            size--;
        }

        listDatas.RemoveRange(size, listDatas.Count - size);
        for (int i = 0; i < size; i++)
        {
            if (IsDirty(i))
            {
                (listDatas[i] as IDirtyContainerMark)?.ClearDirty();
            }
        }

        ClearStatusDirty();
        ClearRmtBits();
    }

    public virtual T? Get(int key) => key >= 0 && key < listDatas.Count ? listDatas[key] : default;

    /// <returns>What the index held before.</returns>
    public virtual T? Set(int key, T? val)
    {
        Args.Verify(key >= 0 && key < SizeLimit && key < MaxMarks, "container vector size limit");
        if (val is not null && ValueValidater is not null && !ValueValidater(val))
        {
            throw new Exception("container vector value validate failed");
        }

        T? old = Get(key);
        var node = val as IDirtyContainerMark;
        if (node is not null && node.IsAttached() && !ReferenceEquals(node, old))
        {
            throw new Exception("container element already attached");
        }

        listDatas.EnsureCapacity(key + 1);
        while (listDatas.Count <= key)
        {
            listDatas.Add(default);
        }

        listDatas[key] = val;
        if (old is IDirtyContainerMark oldNode)
        {
            oldNode.Uninit();
            SetRmvBit(key);
        }

        node?.Init(this, key);
        node?.MarkAllDirty();
        if (val is null && key < addIdx)
        {
            addIdx = key;
        }

        // A report of a marked index ends here anyway; not making it spares its key an allocation.
        if (!IsDirty(key))
        {
            MarkDirtyUp(key);
        }

        return old;
    }

    /// <summary>Puts the value into the first free slot, or behind the last element.</summary>
    /// <returns>The index used.</returns>
    public virtual int Add(T? val)
    {
        while (addIdx < listDatas.Count && listDatas[addIdx] is not null)
        {
            addIdx++;
        }

        int slot = addIdx;
        Set(slot, val);
        return slot;
    }

    public virtual int Size() => listDatas.Count;

    public virtual void Clear()
    {
        for (int i = 0; i < listDatas.Count; i++)
        {
            if (listDatas[i] is IDirtyContainerMark node)
            {
                node.Uninit();
                SetRmvBit(i);
            }

            listDatas[i] = default;
        }

        if (listDatas.Count > 0)
        {
            MarkAllDirty();
        }

        addIdx = 0;
    }

    public virtual T? GetValue(EqualCheck<T> eq)
    {
        foreach (T? val in listDatas)
        {
            if (val is not null && eq(val))
            {
                return val;
            }
        }

        return default;
    }

    public virtual IEnumerator<T?> GetEnumerator() => listDatas.GetEnumerator();

    public virtual HashSet<int> TestKeys() => testkeys ??= [];

    public void PrepareSize(int size)
    {
        if (listDatas.Capacity < size)
        {
            listDatas.Capacity = size;
        }
    }

    public void Foreach(Action<int, T> action)
    {
        for (int i = 0; i < listDatas.Count; i++)
        {
            if (listDatas[i] is { } val)
            {
                action(i, val);
            }
        }
    }

    /// <summary>
    /// Calls back for each changed index with what it holds now. An element that took the place of a nested node
    /// is announced by a call with the default value first.
    /// </summary>
    public void ForeachDirty(Action<int, T?> action)
    {
        for (int i = 0; i < listDatas.Count; i++)
        {
            if (!IsDirty(i))
            {
                continue;
            }

            if (IsSetRmvBit(i) && listDatas[i] is not null)
            {
                action(i, default);
            }

            action(i, listDatas[i]);
        }
    }

    private void SetRmvBit(int bit)
    {
        int word = bit / (int)NumUtil.LONG_BITS;
        if (word > rmv.Length)
        {
            Array.Resize(ref rmv, word);
        }

        ref ulong bits = ref word == 0 ? ref rmv_0 : ref rmv[word - 1];
        bits |= 1UL << bit;
    }

    private bool IsSetRmvBit(int bit)
    {
        int word = bit / (int)NumUtil.LONG_BITS;
        ulong bits = word == 0 ? rmv_0 : word <= rmv.Length ? rmv[word - 1] : 0;
        return (bits & (1UL << bit)) != 0;
    }

    private void ClearRmtBits()
    {
        rmv_0 = 0;
        rmv = status_share_empty;
    }
}
