/*
 * Puts a number in and takes it out again on one thread, so each call leaves its queue empty and
 * the waiting limits don't come into play.
 */
using System.Collections.Concurrent;
using BenchmarkDotNet.Attributes;
using zorv.concurrent;

namespace Benchmarks.Framework.Core;

/// <summary>One element in and out, without another thread.</summary>
[MemoryDiagnoser]
public class QueuePushPop
{
    private readonly BlockingCollection<int> peer = new(64);
    private readonly ArrayBlockingQueue<int> queue = new(64);

    [Benchmark(Baseline = true)]
    public int BlockingCollection()
    {
        peer.TryAdd(1, 1000);
        peer.TryTake(out int value, 1000);
        return value;
    }

    [Benchmark]
    public int ArrayBlockingQueue()
    {
        queue.Push(1, 1000);
        return queue.Pop(1000);
    }
}
