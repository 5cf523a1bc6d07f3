/*
 * Runs a producer thread that pushes 20,000 numbers while the calling thread pops as many; with a
 * queue of 1 they have to take turns.
 */
using System.Collections.Concurrent;
using BenchmarkDotNet.Attributes;
using zorv.concurrent;

namespace Benchmarks.Framework.Core;

/// <summary>Elements that one thread hands to another through a small queue.</summary>
[MemoryDiagnoser]
public class QueueHandover
{
    private const int Count = 20_000;

    [Params(1, 64)]
    public int Size { get; set; }

    [Benchmark(Baseline = true, OperationsPerInvoke = Count)]
    public void BlockingCollection()
    {
        using var queue = new BlockingCollection<int>(Size);
        HandOver(value => queue.TryAdd(value, 10_000), () => queue.TryTake(out _, 10_000));
    }

    [Benchmark(OperationsPerInvoke = Count)]
    public void ArrayBlockingQueue()
    {
        var queue = new ArrayBlockingQueue<int>(Size);
        // Pop's result is the only sign of success here, and 0 counts as none, which is why the
        // numbers start at 1.
        HandOver(value => queue.Push(value, 10_000), () => queue.Pop(10_000) != 0);
    }

    private static void HandOver(Func<int, bool> push, Func<bool> pop)
    {
        var producer = new Thread(() =>
        {
            for (int i = 1; i <= Count; i++)
            {
                push(i);
            }
        });
        producer.Start();
        for (int i = 0; i < Count; i++)
        {
            // A push that failed shows here too: there is one element too few, and the last pop
            // times out.
            if (!pop())
            {
                throw new TimeoutException();
            }
        }

        producer.Join();
    }
}
