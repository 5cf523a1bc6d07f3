/*
 * Fills both caches with the same 1024 keys, then reads every key in turn, storing it again first
 * when it is a multiple of 8. Both benchmarks return the summed lengths, which keeps the lookups
 * from being optimised away.
 */
using BenchmarkDotNet.Attributes;
using Microsoft.Extensions.Caching.Memory;
using zorv.utils;

namespace Benchmarks.Framework.Core;

/// <summary>Lookups of cached texts, with one store for every eight.</summary>
[MemoryDiagnoser]
public class CacheLookup
{
    private const int Keys = 1024;

    private readonly MemoryCache peer = new(new MemoryCacheOptions());
    private readonly FixSlotCacheLine<int, string> cache = new(512, 4);

    [GlobalSetup]
    public void Fill()
    {
        for (int key = 0; key < Keys; key++)
        {
            peer.Set(key, "value");
            cache.Put(key, "value");
        }
    }

    [Benchmark(Baseline = true, OperationsPerInvoke = Keys)]
    public int MemoryCache()
    {
        int length = 0;
        for (int key = 0; key < Keys; key++)
        {
            // Keys 0, 8, 16 and so on: 128 stores beside 1024 lookups.
            if (key % 8 == 0)
            {
                peer.Set(key, "value");
            }

            length += peer.Get<string>(key)!.Length;
        }

        return length;
    }

    [Benchmark(OperationsPerInvoke = Keys)]
    public int FixSlotCacheLine()
    {
        int length = 0;
        for (int key = 0; key < Keys; key++)
        {
            if (key % 8 == 0)
            {
                cache.Put(key, "value");
            }

            // Needs the key to be still there from Fill; a null would throw.
            length += cache.Get(key)!.Length;
        }

        return length;
    }
}
