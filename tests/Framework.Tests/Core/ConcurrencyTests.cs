/*
 * Exercises the counters, the latch and the bounded blocking queue, first on one thread for exact
 * results and then on several for lost updates and lost wake-ups. Threads hand over through the
 * object under test, and the results are read only after a latch or Join. The timeouts are
 * generous, so that running into one means a fault and not a slow machine. A fake clock lets one
 * queue test pass an hour without waiting for it.
 */
using Microsoft.Extensions.Time.Testing;
using zorv.concurrent;
using zorv.utils;

namespace Framework.Tests.Core;

public class ConcurrencyTests
{
    [Fact]
    public void CountersLoseNoCount()
    {
        var number = new AtomicInteger();
        var big = new AtomicLong(5);
        var latch = new CountDownLatch(8);
        for (int thread = 0; thread < 8; thread++)
        {
            new Thread(() =>
            {
                for (int i = 0; i < 100_000; i++)
                {
                    number.IncrementAndGet();
                    big.AddAndGet(100);
                }

                latch.CountDown();
            }).Start();
        }

        latch.Await(100_000);
        // Eight threads of 100,000 rounds give 800,000, and adding 100 each round to a start of 5
        // gives 80,000,005.
        Assert.Equal((800_000, 80_000_005L), (number.Get(), big.Get()));
    }

    [Fact]
    public void ACounterIsOneObjectAndANumber()
    {
        var number = new AtomicInteger(1);
        AtomicInteger same = number;
        // The operator has to change the object itself; a new one would leave the second reference
        // behind. Set returns the old value, 2, while the other reference already sees 12345.
        number++;
        Assert.Equal((2, 12345), (number.Set(12345), same.Get()));
        same--;
        // The new value comes first and the expected one second. The first call finds 12344 and
        // stores 123; the second does not match and returns 123, and 123 + 12221 is 12344 again.
        Assert.Equal((12344, 12344), (number.CompareExchange(123, 12344), number.CompareExchange(123, 12344) + 12221));
        Assert.Equal(113, number.AddAndGet(-10));
        // Addition makes a new counter, so the first stays at 113.
        AtomicInteger sum = number + 7;
        int plain = number;
        Assert.Equal((120, 113), (sum.Get(), plain));
        Assert.Equal(101, new IDGenerate(100).Next());
        Assert.Equal(2, new IDGenerate().Next());
    }

    [Fact]
    public void ALatchOpensAtZeroOrTimesOut()
    {
        // A latch that starts at zero is open, so even a wait of no time succeeds.
        new CountDownLatch(0).Await(0);
        var latch = new CountDownLatch(1);
        Assert.Equal("count down latch wait time out", Assert.Throws<Exception>(() => latch.Await(1)).Message);
        latch.CountDown();
        latch.Await(0);
    }

    [Fact]
    public void AQueueIsBoundedAndKeepsTheOrder()
    {
        var queue = new ArrayBlockingQueue<string>(2);
        Assert.Null(queue.Pop(0));
        // Three pushes a round into two places move the start of the queue, so order must survive
        // wrapping around.
        for (int i = 0; i < 5; i++)
        {
            Assert.True(queue.Push("a" + i, 0));
            Assert.True(queue.Push("b" + i, 0));
            Assert.False(queue.Push("c", 0));
            Assert.Equal(2, queue.Count);
            Assert.Equal("a" + i, queue.Pop(0));
            Assert.True(queue.Push("c" + i, 0));
            Assert.Equal(("b" + i, "c" + i, 0), (queue.Pop(0), queue.Pop(0), queue.Count));
        }

        Assert.Null(queue.Pop(1));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AWaitCountsFromTheCall(bool full)
    {
        const int hour = 3_600_000;
        var clock = new FakeTimeProvider();
        var queue = new ArrayBlockingQueue<int>(1) { Clock = clock };
        // A full queue makes the push wait and an empty one makes the pop wait.
        Assert.True(!full || queue.Push(1, 0));
        var caller = new Thread(() => _ = full ? queue.Push(2, hour) : queue.Pop(hour) > 0) { IsBackground = true };

        // The hour passes before the caller gets as far as sleeping in the queue.
        lock (queue)
        {
            // Holding the queue's lock stops the caller at the entrance, after the call has begun.
            // If the deadline were taken only once the lock is free, the hour would start anew on
            // a clock that no longer moves, and Join would fail.
            caller.Start();
            Assert.True(SpinWait.SpinUntil(() => caller.ThreadState.HasFlag(ThreadState.WaitSleepJoin), 60_000));
            clock.Advance(TimeSpan.FromMilliseconds(hour));
        }

        Assert.True(caller.Join(60_000));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void NoThreadSleepsWhileItCouldGoOn(int size)
    {
        // A lost wake-up would show as a wait that runs out: far longer than the whole test takes.
        const int timeout = 60_000;
        // Two producers and two consumers handle the same number of items, so the queue ends
        // empty. Values start at 1 because Pop returns 0 when it times out.
        const int count = 20_000;
        var queue = new ArrayBlockingQueue<int>(size);
        long sum = 0L;
        int failures = 0;
        var threads = new List<Thread>();
        for (int i = 0; i < 2; i++)
        {
            threads.Add(new Thread(() =>
            {
                for (int value = 1; value <= count; value++)
                {
                    if (!queue.Push(value, timeout))
                    {
                        Interlocked.Increment(ref failures);
                    }
                }
            }));
            threads.Add(new Thread(() =>
            {
                for (int value = 1; value <= count; value++)
                {
                    int popped = queue.Pop(timeout);
                    if (popped == 0)
                    {
                        Interlocked.Increment(ref failures);
                    }

                    Interlocked.Add(ref sum, popped);
                }
            }));
        }

        threads.ForEach(thread => thread.Start());
        threads.ForEach(thread => thread.Join());
        // Each producer adds up to 20,000 * 20,001 / 2, so the sum is 400,020,000.
        Assert.Equal((0, 0, 2L * count * (count + 1) / 2), (failures, queue.Count, sum));
    }
}
