/*
 * Checks a cache split into groups with a fixed number of places in three ways: against a simple
 * model, at its edge cases and under parallel load. The model test applies each random step to the
 * cache and to plain lists, so the two must stay in step for the comparison to mean anything. The
 * threaded test cannot predict hits, so it only checks that a value fits its key.
 */
using zorv.exception;
using zorv.utils;

namespace Framework.Tests.Core;

public class FixSlotCacheLineTests
{
    [Fact]
    public void ItBehavesAsGroupsOfLeastRecentlyUsedLists()
    {
        const int group = 4;
        const int line = 3;
        var cache = new FixSlotCacheLine<int, string>(group, line);
        // Each list runs from the entry unused for longest to the one used last, so the entry to
        // evict is at index 0.
        List<(int Key, string Value)>[] model = Enumerable.Range(0, group).Select(_ => new List<(int Key, string Value)>()).ToArray();
        var random = new Random(6);
        int hits = 0;
        int lookups = 0;
        for (int i = 0; i < 50_000; i++)
        {
            // These 40 keys give ten to a group with three places, so evictions are frequent. The
            // model groups by absolute value: -7 and 7 both go to group 3.
            int key = random.Next(-20, 20);
            List<(int Key, string Value)> used = model[Math.Abs(key) % group];
            int index = used.FindIndex(entry => entry.Key == key);
            switch (random.Next(5))
            {
                case 0:
                    cache.Remove(key);
                    if (index >= 0)
                    {
                        used.RemoveAt(index);
                    }

                    break;
                case 1:
                case 2:
                    cache.Put(key, i.ToString());
                    // Replacing a held key makes it the newest and evicts nothing; only a new key
                    // in a full group pushes out index 0.
                    if (index >= 0)
                    {
                        used.RemoveAt(index);
                    }
                    else if (used.Count == line)
                    {
                        used.RemoveAt(0);
                    }

                    used.Add((key, i.ToString()));
                    break;
                default:
                    lookups++;
                    Assert.Equal(index < 0 ? null : used[index].Value, cache.Get(key));
                    if (index >= 0)
                    {
                        hits++;
                        // A hit counts as use and moves the entry to the end. Appending before
                        // removing keeps the index valid.
                        used.Add(used[index]);
                        used.RemoveAt(index);
                    }

                    break;
            }
        }

        // Only Get may count as a lookup. After the reset the rate is 0 / 0, hence NaN.
        Assert.Equal((double)hits / lookups, cache.GetHitRate());
        cache.ResetStatics();
        Assert.Equal(double.NaN, cache.GetHitRate());
    }

    [Fact]
    public void TheDefaultKeyIsAKeyLikeOthers()
    {
        var cache = new FixSlotCacheLine<int, string>(1, 4);
        // Key 0 must not be found in an empty cache, although it equals the default of an int. The
        // miss makes the rate 0 / 1.
        Assert.Null(cache.Get(0));
        Assert.Equal(0, cache.GetHitRate());
        cache.Put(5, "five");
        cache.Put(0, "zero");
        cache.Remove(5);
        Assert.Equal("zero", cache.Get(0));
        Assert.Throws<ArgsException>(() => new FixSlotCacheLine<int, int>(0, 1));
    }

    [Fact]
    public void ThreadsNeverSeeAnotherKeySValue()
    {
        var cache = new FixSlotCacheLine<int, string>(16, 2);
        Parallel.For(0, 8, worker =>
        {
            var random = new Random(worker);
            for (int i = 0; i < 50_000; i++)
            {
                // 48 keys compete for 32 places, so a miss is normal and is passed over.
                int key = random.Next(48);
                if (random.Next(2) == 0)
                {
                    cache.Put(key, key.ToString());
                }
                else if (cache.Get(key) is { } value)
                {
                    Assert.Equal(key.ToString(), value);
                }
            }
        });
        Assert.InRange(cache.GetHitRate(), 0.1, 0.9);
    }
}
