/*
 * Tests the scheduler's parts from the inside out: a context that runs posted callbacks when
 * pumped, a scheduler that runs commands and periodic tasks on one thread, and a pool of such
 * schedulers. Periods count cycles of the scheduler's loop, not time, so the expected order can be
 * written down exactly. What runs is noted in shared queues and compared after the stop.
 */
using System.Collections.Concurrent;
using zorv.scheduler;

namespace Framework.Tests.Services;

public class SchedulerTests
{
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(60);

    [Fact]
    public void AContextRunsWhatIsPostedWhenItIsPumped()
    {
        var context = new ThreadSynchronizationContext();
        var runs = new List<object?>();
        context.Post(runs.Add, 1);
        context.Post(_ => throw new Exception("a failing post"), null);
        context.TryPost(runs.Add, 2);
        // A limit of zero runs nothing, even with callbacks waiting.
        context.Update(0);
        Assert.Empty(runs);
        context.Update(1);
        // One millisecond may be too short for all callbacks, so the pumping is repeated. The
        // failing one in the middle must not hold up the third.
        while (runs.Count < 2)
        {
            context.Update(1);
        }

        Assert.Equal([1, 2], runs);
        Assert.Equal(["Error @desc=run action exception a failing post"], LogRecorder.Find("a failing post"));
    }

    [Fact]
    public void AContextRefusesOnlyPolitePostsWhenItIsFull()
    {
        var context = new ThreadSynchronizationContext();
        // After 262143 posts there is room for one more TryPost, the 262144th. The next is
        // refused, while Post is still accepted.
        for (int i = 0; i < 262143; i++)
        {
            context.Post(_ => { }, null);
        }

        context.TryPost(_ => { }, null);
        Assert.Equal(
            "ThreadSynchronizationContext queue nealy full",
            Assert.Throws<Exception>(() => context.TryPost(_ => { }, null)).Message);
        context.Post(_ => { }, null);
    }

    [Fact]
    public void TasksRunByCyclesOnTheThreadOfTheirScheduler()
    {
        var scheduler = new SingleThreadScheduler("cycles");
        var runs = new ConcurrentQueue<string>();
        var threads = new ConcurrentBag<int>();
        // SetResult is called on the scheduler's thread; with this option the waiting run does not
        // continue inside that call but is queued, so "slow ends" comes after "third 3".
        var slow = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        using var done = new ManualResetEventSlim();
        int cycle = 0;
        void Note(string run)
        {
            threads.Add(Environment.CurrentManagedThreadId);
            runs.Enqueue(run);
        }

        // Scheduled first, so the tasks after it see the number of the current cycle. Its period
        // of -5 acts like 1, as the count goes up in each cycle.
        scheduler.Schedule(
            (Runnable)(() =>
            {
                if (++cycle == 1)
                {
                    throw new Exception("a failing run, which stays scheduled");
                }

                if (cycle == 3)
                {
                    slow.SetResult();
                }

                if (cycle == 4)
                {
                    done.Set();
                }
            }),
            -5);
        scheduler.Schedule(() => Note($"third {cycle}"), 3);
        scheduler.Schedule(new Slow(async () =>
        {
            Note($"slow {cycle}");
            await slow.Task;
            Note("slow ends");
        }), 1);
        // Cancelled before the start, so it must not appear in the runs.
        scheduler.Schedule(() => Note("cancelled"), 1).Cancel();
        // Commands run before the tasks of the first cycle, although they were handed in later.
        scheduler.Execute(() => Note("first"));
        scheduler.Execute(() => throw new Exception("a failing command"));
        scheduler.Execute(() => Note("second"));

        scheduler.Start();
        Assert.True(done.Wait(patience));
        Assert.True(scheduler.Stop((int)patience.TotalMilliseconds));
        // The thread has already ended, so even a wait of zero succeeds.
        Assert.True(scheduler.Stop(0));

        // The slow task starts in cycle 1 and is still open in cycles 2 and 3, which are skipped
        // with one overload warning each. Cycle 3 completes its wait, so the run of cycle 4 passes
        // straight through.
        Assert.Equal(["first", "second", "slow 1", "third 3", "slow ends", "slow 4", "slow ends"], runs);
        // Covers the code after the await as well, which must come back to the same thread.
        Assert.Single(threads.Distinct());
        Assert.Equal(2, LogRecorder.Find("command=the slow one @desc=schedule task overload").Length);
        Assert.Single(LogRecorder.Find("a failing command"));
    }

    [Fact]
    public void AStoppedSchedulerLetsAnAsynchronousRunFinish()
    {
        var scheduler = new SingleThreadScheduler("drain");
        using var started = new ManualResetEventSlim();
        bool finished = false;
        scheduler.Schedule(
            async () =>
            {
                started.Set();

                // Outlasts the cycle of a second in which the thread notices the stop.
                await Task.Delay(1500);
                finished = true;
            },
            1);
        scheduler.Start();
        Assert.True(started.Wait(patience));
        // Returns true only once the run has ended, including the part after its await.
        Assert.True(scheduler.Stop((int)patience.TotalMilliseconds));
        Assert.True(finished);
    }

    [Fact]
    public void ASchedulerStartsAgainOnlyAfterItsThreadHasEnded()
    {
        var scheduler = new SingleThreadScheduler("again");
        using var started = new ManualResetEventSlim();
        using var release = new ManualResetEventSlim();
        // Keeps the thread busy until release is set, so the stop below can't complete.
        scheduler.Execute(() =>
        {
            started.Set();
            release.Wait();
        });
        scheduler.Start();
        Assert.True(started.Wait(patience));
        Assert.False(scheduler.Stop(0));
        // The old thread still lives, and a second one beside it would break the rule of one
        // thread per scheduler.
        Assert.ThrowsAny<Exception>(scheduler.Start);
        release.Set();

        // What came in meanwhile is kept for the next thread, or done by the old one.
        using var kept = new ManualResetEventSlim();
        scheduler.Execute(kept.Set);
        // Start keeps throwing until the old thread has ended, so it is tried again until it
        // succeeds.
        Assert.True(SpinWait.SpinUntil(() => Record.Exception(scheduler.Start) is null, patience));
        Assert.True(kept.Wait(patience));
        Assert.True(scheduler.Stop((int)patience.TotalMilliseconds));
    }

    [Fact]
    public void APoolOfSchedulersKeepsACommandOnOneThread()
    {
        var pool = new ThreadPoolScheduler("pool", 3);
        var threads = new ConcurrentQueue<int>();
        // One delegate is used for all ten calls, so its hash and thus its thread stay the same.
        Runnable command = () => threads.Enqueue(Environment.CurrentManagedThreadId);
        pool.Start();
        for (int i = 0; i < 10; i++)
        {
            pool.Execute(command);
        }

        Assert.True(SpinWait.SpinUntil(() => threads.Count == 10, patience));
        Assert.True(pool.Stop(3 * (int)patience.TotalMilliseconds));
        Assert.Single(threads.Distinct());

        var empty = new ThreadPoolScheduler("empty", 0);
        // With no schedulers there is none to choose for a command, but also none to wait for in
        // Stop.
        Assert.Throws<IndexOutOfRangeException>(() => empty.Execute(command));
        Assert.True(empty.Stop(0));
    }

    /// <summary>
    /// Gives the run a name through ToString, by which the overload warnings are found.
    /// </summary>
    private sealed class Slow(RunnableTask run) : IRunnableTask
    {
        public Task Run() => run();

        public override string ToString() => "the slow one";
    }
}
