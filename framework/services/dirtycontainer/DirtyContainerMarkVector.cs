/*
 * Keeps one dirty bit per element index and passes changes on to a parent node. A child reports
 * through MarkDirtyUp with its index, which sets the bit and tells the parent only if the bit was
 * clean. Derived classes hold the elements and implement MarkAllDirty and ClearDirty, for which
 * MarkStatusDirty and ClearStatusDirty handle the bits.
 */
using zorv.utils;

namespace zorv.dirtycontainer;

/// <summary>A node whose elements are numbered, with one mark for each. The first 64 marks need no array.</summary>
public abstract class DirtyContainerMarkVector : IDirtyContainerMark
{
    /// <summary>How many elements the marks can cover.</summary>
    protected const int MaxMarks = 64 * (MaxWords + 1);

    protected ulong status_0;
    /// <summary>
    /// Shared by new instances, which is harmless because it has no elements; Expand puts an own
    /// array in its place.
    /// </summary>
    protected ulong[] status = status_share_empty;
    protected IDirtyContainerMarkUp? parent;
    protected object? idxInParent;

    private const int MaxWords = 32766;

    private static readonly ulong[] status_share_empty = [];

    protected DirtyContainerMarkVector()
    {
    }

    public virtual void Init(IDirtyContainerMarkUp? parent, object? idxInParent)
    {
        // A node has one parent at a time, so Uninit must come before another Init.
        Args.Verify(this.parent is null && this.idxInParent is null, "dirty container mark vector init paramter error");
        this.parent = parent;
        this.idxInParent = idxInParent;
    }

    public virtual void Uninit()
    {
        parent = null;
        idxInParent = null;
    }

    public abstract void MarkAllDirty();

    public virtual bool IsAllDirty() => false;

    public virtual bool IsAttached() => parent is not null;

    public abstract void ClearDirty();

    public virtual void MarkDirtyUp(object? key)
    {
        // An element that was already dirty has been reported before, so the climb stops here. A
        // null key reports upwards without setting a mark.
        if (key is not null && !SetDirty((int)key))
        {
            return;
        }

        parent?.MarkDirtyUp(idxInParent);
    }

    public void MarkStatusDirty()
    {
        status_0 = ulong.MaxValue;
        // Only words already allocated are filled, so later indexes still read as clean unless
        // Expand ran first.
        Array.Fill(status, ulong.MaxValue);
    }

    /// <returns>Whether the mark was clean before.</returns>
    public bool SetDirty(int idx)
    {
        Args.Verify(idx >= 0, "param error");
        int word = idx / (int)NumUtil.LONG_BITS;
        if (word > status.Length)
        {
            // Doubling keeps reallocations rare; a word beyond MaxWords makes Expand throw.
            Expand(Math.Max(Math.Min(2 * status.Length, MaxWords), word));
        }

        ref ulong marks = ref word == 0 ? ref status_0 : ref status[word - 1];
        // The shift uses only the low six bits of idx, so index 70 is bit 6 of word 1, stored in
        // status[0].
        ulong bit = 1UL << idx;
        bool clean = (marks & bit) == 0;
        marks |= bit;
        return clean;
    }

    public bool IsDirty(int idx)
    {
        int word = idx / (int)NumUtil.LONG_BITS;
        if (idx < 0 || word > status.Length)
        {
            return false;
        }

        ulong marks = word == 0 ? status_0 : status[word - 1];
        return (marks & (1UL << idx)) != 0;
    }

    protected void Expand(int tosize)
    {
        Args.Verify(tosize is >= 1 and <= MaxWords, "dirty container vector size overflow");
        if (status.Length < tosize)
        {
            Array.Resize(ref status, tosize);
        }
    }

    protected void ClearStatusDirty()
    {
        status_0 = 0;
        // The array keeps its length for the next round of marks.
        Array.Clear(status);
    }
}
