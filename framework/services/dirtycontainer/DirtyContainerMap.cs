using zorv.utils;

namespace zorv.dirtycontainer;

/// <summary>
/// A hash map that records which keys were set, removed or replaced since <see cref="ClearDirty"/>.
/// A value that is a node itself hangs under its key, so that a change deep inside it is recorded here too.
/// </summary>
public class DirtyContainerMap<K, T> : IDirtyContainerMap<K, T>, IDirtyContainerMark
    where K : notnull
{
    protected IDirtyContainerMarkUp? parent;
    protected object? idxInParent;

    private readonly Dictionary<K, T> datas = [];
    private readonly Dictionary<K, DirtyValue<T>> dirtys = [];
    private HashSet<K>? testkeys;

    /// <summary>The change record of one key.</summary>
    public class DirtyValue<V>(V? value)
    {
        public V? Value { get; internal set; } = value;

        /// <summary>Whether an earlier value was removed or replaced.</summary>
        public bool Rmv { get; internal set; }
    }

    public int SizeLimit { get; set; } = 32767;

    public ValueValidater<K>? KeyValidater { get; set; }

    public ValueValidater<T>? ValueValidater { get; set; }

    public virtual ICollection<K> Keys => datas.Keys;

    public virtual ICollection<T> Values => datas.Values;

    public virtual T? this[K key]
    {
        get => Get(key);
        set => Set(key, value);
    }

    /// <summary>Throws on any difference; never returns false.</summary>
    public override bool Equals(object? obj)
    {
        const string failed = "container map equal check failed";
        Args.Verify(obj is DirtyContainerMap<K, T>, failed);
        var other = (DirtyContainerMap<K, T>)obj!;
        Args.Verify(other.Size() == Size(), failed);
        foreach ((K key, T val) in datas)
        {
            Args.Verify(other.datas.TryGetValue(key, out T? otherVal) && Equals(val, otherVal), failed);
        }

        return true;
    }

    public override int GetHashCode() => 0;

    public virtual T? Remove(K key)
    {
        CheckKey(key);
        datas.Remove(key, out T? old);
        (old as IDirtyContainerMark)?.Uninit();
        Record(key, default, old is not null);
        return old;
    }

    public virtual T? Get(K key) => datas.GetValueOrDefault(key);

    /// <summary>Stores the value, or removes the key when there is none.</summary>
    /// <returns>What the key held before.</returns>
    public virtual T? Set(K key, T? val)
    {
        if (val is not null && datas.Count >= SizeLimit && (key is null || !datas.ContainsKey(key)))
        {
            throw new Exception("container map size limit");
        }

        CheckKey(key);
        if (val is not null && ValueValidater is not null && !ValueValidater(val))
        {
            throw new Exception("container vector value validate failed");
        }

        var node = val as IDirtyContainerMark;
        if (node is not null && node.IsAttached())
        {
            throw new Exception("container element already attached");
        }

        datas.Remove(key, out T? old);
        if (val is not null)
        {
            // The key is not held yet, so the node's first report ends here; the record below carries the change up.
            node?.Init(this, key);
            node?.MarkAllDirty();
            datas[key] = val;
        }

        (old as IDirtyContainerMark)?.Uninit();
        Record(key, val, old is not null);
        return old;
    }

    public virtual int Size() => datas.Count;

    public virtual void Clear()
    {
        foreach ((K key, T val) in datas)
        {
            (val as IDirtyContainerMark)?.Uninit();
            if (!dirtys.TryGetValue(key, out DirtyValue<T>? record))
            {
                dirtys[key] = record = new DirtyValue<T>(default);
            }

            record.Value = default;
            record.Rmv = true;
        }

        datas.Clear();
        ReportUp();
    }

    public virtual T? GetValue(EqualCheck<T> eq)
    {
        foreach (T val in datas.Values)
        {
            if (eq(val))
            {
                return val;
            }
        }

        return default;
    }

    public virtual IEnumerator<KeyValuePair<K, T>> GetEnumerator() => datas.GetEnumerator();

    public virtual HashSet<K> TestKeys() => testkeys ??= [];

    public virtual void Init(IDirtyContainerMarkUp? parent, object? idxInParent)
    {
        Args.Verify(this.parent is null && this.idxInParent is null, "DirtyContainerMap bug, init parameter error");
        this.parent = parent;
        this.idxInParent = idxInParent;
    }

    public virtual void Uninit()
    {
        parent = null;
        idxInParent = null;
    }

    public virtual void MarkAllDirty()
    {
        foreach ((K key, T val) in datas)
        {
            (val as IDirtyContainerMark)?.MarkAllDirty();
            dirtys.TryAdd(key, new DirtyValue<T>(val));
        }

        ReportUp();
    }

    public virtual bool IsAllDirty() => false;

    public virtual bool IsAttached() => parent is not null;

    public virtual void ClearDirty()
    {
        foreach (DirtyValue<T> record in dirtys.Values)
        {
            (record.Value as IDirtyContainerMark)?.ClearDirty();
        }

        dirtys.Clear();
    }

    public virtual void MarkDirtyUp(object? key)
    {
        if (key is null || SetDirty((K)key))
        {
            ReportUp();
        }
    }

    public void Foreach(Action<K, T> action)
    {
        foreach ((K key, T val) in datas)
        {
            action(key, val);
        }
    }

    /// <summary>
    /// Calls back for each changed key with what it holds now, the default value standing for nothing.
    /// A value that replaced another one is announced by a call with the default value first.
    /// </summary>
    public void ForeachDirty(Action<K, T?> action)
    {
        foreach ((K key, DirtyValue<T> record) in dirtys)
        {
            if (record.Rmv && record.Value is not null)
            {
                action(key, default);
            }

            action(key, record.Value);
        }
    }

    public bool IsDirty(K key) => dirtys.ContainsKey(key);

    private void CheckKey(K key)
    {
        if (key is null)
        {
            throw new Exception("dirty container map key null");
        }

        if (KeyValidater is not null && !KeyValidater(key))
        {
            throw new Exception("container vector key validate failed");
        }
    }

    private void Record(K key, T? val, bool removed)
    {
        if (!dirtys.TryGetValue(key, out DirtyValue<T>? record))
        {
            dirtys[key] = record = new DirtyValue<T>(val);
            ReportUp();
        }

        record.Value = val;
        record.Rmv |= removed;
    }

    private bool SetDirty(K key) => datas.TryGetValue(key, out T? val) && dirtys.TryAdd(key, new DirtyValue<T>(val));

    private void ReportUp() => parent?.MarkDirtyUp(idxInParent);
}
