/*
 * Checks on which thread and in which order asynchronous work continues: after an awaitable
 * operation is completed, after a blocking wait, and after work is handed to a single-threaded or
 * pooled scheduler. Tests that need a thread to come back to go through RunPumped, which gives a
 * new thread its own ThreadSynchronizationContext and updates it until the routine ends.
 * Continuations posted to that context run on that thread, so comparing managed thread ids shows
 * whether a routine came home. PatienceMs bounds the waits, so that a lost continuation fails a
 * test instead of hanging it.
 */
using System.Collections.Concurrent;
using zorv.scheduler;
using zorv.utils;

namespace Framework.Tests.Services;

public class TaskSchedulerTests
{
    private const int PatienceMs = 60000;

    [Fact]
    public void AnAwaitingRoutineResumesOnceOnItsOwnThreadHoweverEarlyTheResultComes()
    {
        const int rounds = 2000;
        // A slot for one operation. The consumer fills it only after the previous await has ended,
        // and the producer empties it by exchange, so no operation is overwritten or completed
        // twice.
        AwaitableAsyncOperation<int>? handover = null;
        var producer = new Thread(() =>
        {
            for (int i = 0; i < rounds; i++)
            {
                AwaitableAsyncOperation<int>? operation;
                while ((operation = Interlocked.Exchange(ref handover, null)) is null)
                {
                    Thread.Yield();
                }

                // Every third round fails, with an empty message when i is even: 0 fails with "",
                // 1 yields 1, 3 fails with "failed". The empty message shows that a failure is not
                // recognised by its text.
                if (i % 3 == 0)
                {
                    operation.NotifyException(i % 2 == 0 ? "" : "failed");
                }
                else
                {
                    operation.NotifyResult(i);
                }
            }
        });
        producer.Start();

        int resumed = 0;
        async Task Consume()
        {
            int thread = Environment.CurrentManagedThreadId;
            for (int i = 0; i < rounds; i++)
            {
                var operation = new AwaitableAsyncOperation<int>();
                // Published before the await, so the producer may complete the operation before,
                // during or after the awaiter is registered; the many rounds are there to hit all
                // three.
                Volatile.Write(ref handover, operation);
                int? result = null;
                try
                {
                    result = await operation;
                }
                catch (Exception e)
                {
                    Assert.Equal(i % 2 == 0 ? "" : "failed", e.Message);
                }

                resumed++;
                // After a failure the assignment never happened, so the result is still null.
                Assert.Equal(i % 3 == 0 ? null : i, result);
                Assert.Equal(thread, Environment.CurrentManagedThreadId);
            }
        }

        RunPumped(Consume);
        producer.Join();
        Assert.Equal(rounds, resumed);
    }

    [Fact]
    public void AnyNumberOfEarlyResultsFitsTheStack() => RunPumped(async () =>
    {
        int thread = Environment.CurrentManagedThreadId;
        for (int i = 0; i < 100000; i++)
        {
            var operation = new AwaitableAsyncOperation<int>();
            // The result is there before the await. If each resumption were nested in the one
            // before, the stack would grow with i and overflow long before 100000.
            operation.NotifyResult(i);
            Assert.Equal((i, thread), (await operation, Environment.CurrentManagedThreadId));
        }
    });

    [Fact]
    public void AResultFromTheAwaitingThreadResumesItsRoutineInline()
    {
        var operation = new AwaitableAsyncOperation();
        async Task Consume() => await operation;
        Task consumer = Consume();
        Assert.False(consumer.IsCompleted);
        // Nothing is pumped here, so the routine can only be complete on the next line if this
        // call ran its continuation before returning.
        operation.NotifyResult();
        Assert.True(consumer.IsCompletedSuccessfully);
    }

    [Fact]
    public void ASecondAwaiterFailsAndTheFirstStillResumesOnItsOwnThread() => RunPumped(async () =>
    {
        var typed = new AwaitableAsyncOperation<int>();
        var plain = new AwaitableAsyncOperation();
        async Task<(int, int)> AwaitTyped() => (await typed, Environment.CurrentManagedThreadId);
        async Task AwaitPlain() => await plain;
        Task<(int, int)> firstTyped = AwaitTyped();
        Task firstPlain = AwaitPlain();

        // Leaves the pumped thread, so that the second awaiters and both results come from a pool
        // thread while the first awaiters belong to the pumped one.
        await Task.Run(async () =>
        {
            await Assert.ThrowsAsync<InvalidOperationException>(AwaitTyped);
            await Assert.ThrowsAsync<InvalidOperationException>(AwaitPlain);
            // The failure of the second awaiter must not complete or displace the first.
            Assert.False(firstTyped.IsCompleted || firstPlain.IsCompleted);
            typed.NotifyResult(7);
            plain.NotifyResult();
        });
        Assert.Equal((7, Environment.CurrentManagedThreadId), await firstTyped);
        await firstPlain;
    });

    [Fact]
    public void ABlockedConsumerGetsTheOutcomeOrATimeOut()
    {
        Assert.Equal("wait time out", Assert.Throws<Exception>(() => new AwaitableSyncOperation<int>().Wait(1)).Message);
        var done = new AwaitableSyncOperation<int>();
        done.NotifyResult(7);
        Assert.Equal(7, done.Wait(PatienceMs));
        var failed = new AwaitableSyncOperation<int>();
        // An empty message is still a failure and must not be read as a result.
        failed.NotifyException("");
        Assert.Equal("", Assert.Throws<Exception>(() => failed.Wait(PatienceMs)).Message);
    }

    [Fact]
    public void WorkRunsInOrderOnItsOwnThreadAndAnswersOnTheCallers()
    {
        var scheduler = new SingleThreadTaskScheduler("work");
        var runs = new ConcurrentQueue<string>();
        var started = new TaskCompletionSource();
        // Holds the first work at its await until the test has seen the late work finish.
        var gate = new TaskCompletionSource();
        var threads = new ConcurrentBag<int>();
        async Task<int> Work(string name, Task until)
        {
            threads.Add(Environment.CurrentManagedThreadId);
            runs.Enqueue($"{name} starts");
            started.TrySetResult();
            await until;
            threads.Add(Environment.CurrentManagedThreadId);
            runs.Enqueue($"{name} ends");
            return name.Length;
        }

        RunPumped(async () =>
        {
            int caller = Environment.CurrentManagedThreadId;
            Task<int> first = scheduler.Schedule(() => Work("first", gate.Task));
            // The inner work is scheduled from the scheduler's own thread while the second one
            // awaits it. It has to run inside that wait, or both would wait for each other for
            // ever.
            Task<int> second = scheduler.Schedule(() => Work("second", scheduler.Schedule(() => Work("inner", Task.CompletedTask))));
            Task failing = scheduler.Schedule(Task () => throw new Exception("no such work"));
            // Nothing runs before Start, so all three are still counted.
            Assert.Equal(3, scheduler.PendingTaskNum);
            scheduler.Start();
            await started.Task;

            // Comes in while the first work waits, so it need not wait for it.
            Assert.Equal(4, await scheduler.Schedule(() => Work("late", Task.CompletedTask)));
            gate.SetResult();
            Assert.Equal((5, 6), (await first, await second));
            Assert.Contains("no such work", (await Assert.ThrowsAsync<Exception>(() => failing)).Message);
            Assert.Equal(caller, Environment.CurrentManagedThreadId);
            Assert.DoesNotContain(caller, threads);
        });

        // The callers may have their answers before the count has dropped to zero, so it is
        // polled.
        Assert.True(SpinWait.SpinUntil(() => scheduler.PendingTaskNum == 0, PatienceMs));
        Assert.Single(threads.Distinct());
        string[] order = [.. runs];
        // An await does not let the next queued work in: the second starts only after the first
        // has ended, although the thread was idle in between.
        Assert.True(Array.IndexOf(order, "first ends") < Array.IndexOf(order, "second starts"));
        Assert.True(Array.IndexOf(order, "late ends") < Array.IndexOf(order, "first ends"));
        Assert.True(Array.IndexOf(order, "inner ends") < Array.IndexOf(order, "second ends"));
    }

    [Fact]
    public async Task APoolGivesWorkToTheLeastBusyMember()
    {
        var pool = new ThreadPoolTaskScheduler("pool", 3);
        // Queued before Start, so none finishes while the rest are handed out: the first three
        // fill the members one each, and the fourth and fifth go to the first and second again.
        Task<int>[] works = [.. Enumerable.Range(0, 5).Select(_ => pool.Schedule(
            () => Task.FromResult(Environment.CurrentManagedThreadId)))];
        pool.Start();
        int[] threads = await Task.WhenAll(works);
        Assert.Equal(3, threads.Distinct().Count());
        Assert.Equal((threads[0], threads[1]), (threads[3], threads[4]));
        await Assert.ThrowsAsync<NullReferenceException>(
            async () => await new ThreadPoolTaskScheduler("empty", 0).Schedule(Task.CompletedTask));
    }

    /// <summary>Runs a routine on a thread with a context of its own, which is pumped until the routine ends.</summary>
    private static void RunPumped(Func<Task> routine)
    {
        Exception? failure = null;
        var thread = new Thread(() =>
        {
            var context = new ThreadSynchronizationContext();
            SynchronizationContext.SetSynchronizationContext(context);
            Task task = routine();
            long deadline = Environment.TickCount64 + PatienceMs;
            while (!task.IsCompleted && Environment.TickCount64 < deadline)
            {
                context.Update(1);
            }

            // Waiting on the task would wrap its error, so the inner exception is taken out; it is
            // null after success. A routine still unfinished at the deadline counts as a time-out.
            failure = task.IsCompleted ? task.Exception?.InnerException : new TimeoutException();
        });
        thread.Start();
        thread.Join();
        // An exception escaping the other thread would end the process, so the failure is carried
        // here and reported after Join.
        Assert.Null(failure);
    }
}
