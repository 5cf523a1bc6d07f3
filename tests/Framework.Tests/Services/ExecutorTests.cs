/*
 * Runs executors on real threads and checks which worker gets a command, in what order commands
 * run and what a stop still lets through. The commands record the name of their thread, which
 * reveals the worker that the pool chose. Waits for commands end after a shared patience, so a
 * lost command fails the test. Warnings are looked up in LogRecorder, which other tests fill too,
 * so each test searches for a text of its own.
 */
using System.Collections.Concurrent;
using zorv.scheduler;
using zorv.utils;

namespace Framework.Tests.Services;

public class ExecutorTests
{
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(30);

    [Fact]
    public void APoolSpreadsTheMethodsOfOneObjectAndKeepsEachOnItsWorker()
    {
        var runs = new ConcurrentQueue<(int Method, int Round, string? Worker)>();
        int round = 0;

        // All of these belong to one closure.
        Runnable Command(int method) => method switch
        {
            0 => () => Note(0),
            1 => () => Note(1),
            2 => () => Note(2),
            3 => () => Note(3),
            4 => () => Note(4),
            5 => () => Note(5),
            6 => () => Note(6),
            7 => () => Note(7),
            8 => () => Note(8),
            9 => () => Note(9),
            10 => () => Note(10),
            _ => () => Note(11),
        };
        // Several workers call this at once, hence the concurrent queue and the interlocked
        // counter.
        void Note(int method) => runs.Enqueue((method, Interlocked.Increment(ref round), Thread.CurrentThread.Name));

        var pool = new ThreadPoolExecutor("io");
        pool.Start(4);
        const int rounds = 50;
        for (int i = 0; i < rounds * 12; i++)
        {
            // Each call makes a new delegate, but delegates with the same target and method are
            // equal and have the same hash, so a method can be tied to one worker.
            Assert.True(pool.Execute(Command(i % 12)));
        }

        Assert.True(SpinWait.SpinUntil(() => runs.Count == rounds * 12, patience));
        pool.Stop();
        string?[] workers = [.. runs.Select(run => run.Worker).Distinct()];
        // At least two workers must appear: a choice by the target object alone would send all
        // twelve methods to one.
        Assert.InRange(workers.Length, 2, 4);
        Assert.All(workers, worker => Assert.Matches("^io_[0-3]$", worker));
        Assert.All(runs.GroupBy(run => run.Method), method => Assert.Single(method.Select(run => run.Worker).Distinct()));
    }

    [Fact]
    public void CommandsRunInOrderOnTheWorkerOfTheirHash()
    {
        var pool = new ThreadPoolExecutor("hash");
        Assert.Throws<NullReferenceException>(() => pool.Execute(() => { }));
        pool.Start(3);
        var runs = new ConcurrentQueue<(int, string?)>();
        // With three workers, 5 and -5 both go to worker 2, as 5 % 3 = 2, and 3 goes to worker 0.
        // int.MinValue has no positive counterpart; worker 1 is expected for it, which agrees with
        // int.MaxValue % 3 = 1.
        int[] hashes = [int.MinValue, 5, -5, 3, int.MinValue];
        foreach (int hash in hashes)
        {
            pool.Execute(new Hashed(hash, () => runs.Enqueue((hash, Thread.CurrentThread.Name))));
        }

        Assert.True(SpinWait.SpinUntil(() => runs.Count == hashes.Length, patience));
        pool.Stop();
        // Equal compares sequences, so this also proves that one worker keeps the order in which
        // commands came in.
        Assert.Equal([(int.MinValue, "hash_1"), (int.MinValue, "hash_1")], runs.Where(run => run.Item2 == "hash_1"));
        Assert.Equal([(5, "hash_2"), (-5, "hash_2")], runs.Where(run => run.Item2 == "hash_2"));
        Assert.Equal([(3, "hash_0")], runs.Where(run => run.Item2 == "hash_0"));
        Assert.Throws<NullReferenceException>(() => pool.Execute(() => { }));
        pool.Start(0);
        Assert.Throws<IndexOutOfRangeException>(() => pool.Execute(() => { }));
    }

    [Fact]
    public void AStoppedExecutorFinishesWhatRunsAndNothingElse()
    {
        var executor = new SingleThreadExecutor("stopped");
        Assert.Throws<NullReferenceException>(executor.Stop);
        using var running = new ManualResetEventSlim();
        bool finished = false;
        int late = 0;
        // The worker must outlive this failure, or the next command would never set running.
        executor.Execute(() => throw new Exception("a failure of stopped's first command"));
        // Loops until Execute returns false, that is, until the stop has taken hold. Whatever the
        // loop queued before that must be dropped, like the two commands queued below.
        executor.Execute(() =>
        {
            running.Set();

            // Not waiting for the stop, which would break off a wait.
            while (executor.Execute(() => late++))
            {
            }

            finished = true;
        });
        executor.Execute(() => late++);
        executor.Execute(() => late++);
        executor.Start();
        Assert.True(running.Wait(patience));
        // Has to return only after the running command has ended, since finished is read right
        // after it.
        executor.Stop();

        Assert.True(finished);
        Assert.False(executor.Execute(() => late++));
        Assert.Equal(0, late);
        Assert.Equal(
            ["Warn thread=stopped @desc=task run exception a failure of stopped's first command"],
            LogRecorder.Find("a failure of stopped's"));
    }

    [Fact]
    public async Task AnIdleExecutorIsWokenToStop()
    {
        var executor = new SingleThreadExecutor("idle");
        executor.Start();
        // Without this option the rest of the test could continue on the worker itself, which
        // would then be stopping its own thread.
        var worker = new TaskCompletionSource<Thread>(TaskCreationOptions.RunContinuationsAsynchronously);
        executor.Execute(() => worker.SetResult(Thread.CurrentThread));
        Thread thread = await worker.Task.WaitAsync(patience);
        executor.Stop();
        Assert.False(thread.IsAlive);
    }

    [Theory]
    [InlineData(-1, 1)]
    [InlineData(int.MaxValue, 0)]
    public async Task CallsOverTheThresholdLeaveAWarning(int warnTimeMs, int warnings)
    {
        // The Guid keeps the counts of the two cases apart.
        string info = $"call {Guid.NewGuid()}";
        new TimeRecordRunnable(new MethodCaller(this, GetType().GetMethod(nameof(ToString))!), info, warnTimeMs).Run();
        Assert.Equal(warnings, LogRecorder.Find(info).Length);
        Func<Task> work = () => Task.Delay(1);
        var wrap = new AsyncTaskWrap(new MethodCaller(work, work.GetType().GetMethod("Invoke")!), info, warnTimeMs);
        await wrap.Run();
        // The count includes the record of the synchronous call above: two in all for threshold
        // -1, none for int.MaxValue.
        Assert.Equal(2 * warnings, LogRecorder.Find(info).Length);
        Assert.Equal(info, wrap.ToString());
    }

    /// <summary>
    /// Lets a test pick the hash by which the pool chooses a worker.
    /// </summary>
    private sealed class Hashed(int hash, Runnable run) : IRunnable
    {
        public void Run() => run();

        public override int GetHashCode() => hash;
    }
}
