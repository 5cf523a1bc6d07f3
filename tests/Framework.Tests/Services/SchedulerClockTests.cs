/*
 * Swaps the clock in TimeUtil for one that stands still and checks that time limits are kept all
 * the same. A new instance is made for each test, so the constructor and Dispose bracket each one
 * with the swap and its undoing. The tests measure real time on their own, by the tick count or by
 * joining the thread.
 */
using Framework.Tests.Core;
using Microsoft.Extensions.Time.Testing;
using zorv.scheduler;
using zorv.utils;

namespace Framework.Tests.Services;

/// <summary>The wall clock may be set back at any time; here it never reaches a deadline.</summary>
[Collection(StaticSettings.Name)]
public sealed class SchedulerClockTests : IDisposable
{
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(30);

    public SchedulerClockTests() => TimeUtil.Clock = new FakeTimeProvider();

    public void Dispose() => TimeUtil.Clock = TimeProvider.System;

    [Fact]
    public void ABusyContextReturnsInTime()
    {
        var context = new ThreadSynchronizationContext();
        long end = Environment.TickCount64 + (long)patience.TotalMilliseconds;
        // Posts itself again on each call, so the queue never runs empty and only the time limit
        // can end Update. After the patience it stops posting, so a failure ends too.
        void PostAgain(object? state)
        {
            if (Environment.TickCount64 < end)
            {
                context.Post(PostAgain, state);
            }
        }

        PostAgain(null);
        context.Update(1);
        Assert.True(Environment.TickCount64 < end);
    }

    [Fact]
    public async Task AStoppedSchedulerGivesUpOnARunThatDoesNotEnd()
    {
        var scheduler = new SingleThreadScheduler("clock");
        var worker = new TaskCompletionSource<Thread>(TaskCreationOptions.RunContinuationsAsynchronously);
        var run = new TaskCompletionSource();
        scheduler.Schedule(
            () =>
            {
                worker.TrySetResult(Thread.CurrentThread);
                return run.Task;
            },
            1);
        scheduler.Start();
        Thread thread = await worker.Task.WaitAsync(patience);
        scheduler.Stop(1);
        bool ended = thread.Join(patience);
        // Comes after the join, so the thread must have ended while the run was still open.
        run.SetResult();
        Assert.True(ended);
    }
}
