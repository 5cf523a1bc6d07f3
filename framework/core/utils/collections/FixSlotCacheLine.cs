namespace zorv.utils;

/// <summary>
/// A cache of fixed size for many threads. A key's hash picks a group of a few lines; a new key takes the group's
/// free or least recently used line.
/// </summary>
public class FixSlotCacheLine<K, V>
{
    // Group after group. The first entry of a group is also its lock.
    private readonly Entry[] entries;
    private readonly int group;
    private readonly int line;
    private readonly IDGenerate vgen = new();
    private long hitNum;
    private long totalNum;

    /// <param name="group">How many groups there are.</param>
    /// <param name="line">How many entries each group has.</param>
    public FixSlotCacheLine(int group, int line)
    {
        Args.Verify(group > 0 && line > 0, "param error");
        this.group = group;
        this.line = line;
        entries = new Entry[checked(group * line)];
        for (int i = 0; i < entries.Length; i++)
        {
            entries[i] = new Entry();
        }
    }

    public void Put(K key, V val)
    {
        ReadOnlySpan<Entry> lines = GetGroup(key);
        lock (lines[0])
        {
            // Free lines have the smallest version of all.
            Entry target = lines[0];
            foreach (Entry entry in lines)
            {
                if (entry.Holds(key))
                {
                    target = entry;
                    break;
                }

                if (entry.Version < target.Version)
                {
                    target = entry;
                }
            }

            target.Val = val;
            target.Key = key;
            target.Version = vgen.Next();
        }
    }

    /// <summary>The value, or the default one for a key that is not cached.</summary>
    public V? Get(K key)
    {
        ReadOnlySpan<Entry> lines = GetGroup(key);
        lock (lines[0])
        {
            Interlocked.Increment(ref totalNum);
            foreach (Entry entry in lines)
            {
                if (!entry.Holds(key))
                {
                    continue;
                }

                entry.Version = vgen.Next();
                Interlocked.Increment(ref hitNum);
                return entry.Val;
            }

            return default;
        }
    }

    public void Remove(K key)
    {
        ReadOnlySpan<Entry> lines = GetGroup(key);
        lock (lines[0])
        {
            foreach (Entry entry in lines)
            {
                if (!entry.Holds(key))
                {
                    continue;
                }

                entry.Version = 0;
                entry.Val = default;
                entry.Key = default;
                return;
            }
        }
    }

    /// <summary>Hits among all lookups, 0 to 1; not a number before the first.</summary>
    public double GetHitRate() => (double)Interlocked.Read(ref hitNum) / Interlocked.Read(ref totalNum);

    public void ResetStatics()
    {
        Interlocked.Exchange(ref hitNum, 0);
        Interlocked.Exchange(ref totalNum, 0);
    }

    private ReadOnlySpan<Entry> GetGroup(K key) =>
        entries.AsSpan(NumUtil.ToAbs(key!.GetHashCode()) % group * line, line);

    private sealed class Entry
    {
        /// <summary>Grows with every use; 0 for a free line.</summary>
        public long Version;
        public K? Key;
        public V? Val;

        // The version tells a free line from one that holds the key's default value.
        public bool Holds(K key) => Version != 0 && EqualityComparer<K>.Default.Equals(Key, key);
    }
}
