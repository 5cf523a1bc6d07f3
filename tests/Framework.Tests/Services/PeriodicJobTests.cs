/*
 * Runs TaskSchedulerManager on a fake clock, so that intervals pass only when a test advances it.
 * A job pauses on a timer made by that clock; the test waits for the timer before it moves the
 * time, otherwise the advance would come too early and the job would sleep on. The second test
 * lets a bean container with BeanSchedulerDriver turn marked methods into jobs, and checks which
 * signatures are refused.
 */
using Microsoft.Extensions.Time.Testing;
using nerithbase.zorv.scheduler;
using zorv.config;
using zorv.ioc;
using zorv.scheduler;

namespace Framework.Tests.Services;

public class PeriodicJobTests
{
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(60);

    [Fact]
    public async Task AJobPausesBeforeEachRunWhateverHappensInIt()
    {
        var clock = new Clock();
        var durations = new List<(string, int, long)>();
        var manager = new TaskSchedulerManager((info, interval, elapsed) => durations.Add((info, interval, elapsed)))
        {
            Clock = clock,
        };
        // A manager that was never started has nothing to wait for.
        Assert.True(manager.Stop(TimeSpan.Zero));
        int runs = 0;
        string info = $"job {Guid.NewGuid()}";
        manager.Register(
            () =>
            {
                runs++;
                // The failing run leaves no entry in durations, yet the job pauses and runs a
                // third time.
                if (runs == 2)
                {
                    throw new Exception($"failing {info}");
                }

                // Advancing the clock inside the run is what makes it appear to last 3000 or 3001
                // ms.
                clock.Advance(TimeSpan.FromMilliseconds(runs == 1 ? 3000 : 3001));
                return Task.CompletedTask;
            },
            info,
            5);

        manager.Start();
        // A second start must not double the job, or runs would get ahead of i.
        manager.Start();
        for (int i = 0; i < 3; i++)
        {
            await clock.PauseBegins();
            clock.Advance(TimeSpan.FromMilliseconds(4999));
            // One millisecond before the 5 seconds are over, the next run has not begun. With i =
            // 0 this shows that a pause precedes even the first run.
            Assert.Equal(i, runs);
            clock.Advance(TimeSpan.FromMilliseconds(1));
        }

        // The pause after the third run shows that its duration has been reported, so the list can
        // be read.
        await clock.PauseBegins();
        Assert.Equal([(info, 5, 3000L), (info, 5, 3001L)], durations);
        Assert.True(manager.Stop(patience));

        // A manager that was stopped can be started again.
        manager.Start();
        await clock.PauseBegins();
        Assert.True(manager.Stop(patience));
        // The restarted job was stopped within its first pause, so no run was added.
        Assert.Equal(3, runs);
    }

    [Fact]
    public async Task MarkedMethodsOfBeansBecomeJobsOnce()
    {
        var clock = new Clock();
        var jobs = new SortedSet<string>();
        using var ran = new CountdownEvent(2);
        var manager = new TaskSchedulerManager((info, interval, _) =>
        {
            // The two jobs may report at the same time, and SortedSet is not thread-safe.
            lock (jobs)
            {
                Assert.True(jobs.Add($"{info} {interval}"));
            }

            ran.Signal();
        })
        {
            Clock = clock,
        };
        var bean = new Ticking();
        Build(manager, bean);
        manager.Start();
        // One wait for each of the two jobs, as each makes its own timer.
        await clock.PauseBegins();
        await clock.PauseBegins();
        // Ten seconds end both pauses, of 10 and of 1 second. Each job runs just once, because its
        // next pause starts only after the run.
        clock.Advance(TimeSpan.FromSeconds(10));
        Assert.True(ran.Wait(patience));
        manager.Stop();
        string name = typeof(Ticking).FullName!;
        Assert.Equal([$"{name}.Tick 10", $"{name}.TickAsync 1"], jobs);
        Assert.Equal((1, 1), (bean.Ticks, bean.AsyncTicks));

        Assert.StartsWith("schedule method sign error", Refusal(new WithParameter()));
        Assert.Equal($"async method sign error {typeof(AsyncVoid).FullName}.Tick", Refusal(new AsyncVoid()));
        Assert.Equal($"async method sign error {typeof(PlainTask).FullName}.Tick", Refusal(new PlainTask()));
        string Refusal(object wrong) => Assert.Throws<Exception>(() => Build(manager, wrong)).Message;
    }

    private static void Build(params object[] beans)
    {
        var builder = new BeanContainerBuilder(null, new Properties(new Dictionary<string, string>()));
        builder.RegisterBean<BeanSchedulerDriver>();
        foreach (object bean in beans)
        {
            builder.RegisterBean(bean, null);
        }

        builder.Build();
    }

    /// <summary>Tells when a pause has begun, so that no time passes before it.</summary>
    private sealed class Clock : FakeTimeProvider
    {
        private readonly SemaphoreSlim pauses = new(0);

        /// <summary>
        /// The timer must exist before the release, as the test advances the clock as soon as it
        /// gets through.
        /// </summary>
        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
        {
            ITimer timer = base.CreateTimer(callback, state, dueTime, period);
            pauses.Release();
            return timer;
        }

        public async Task PauseBegins() => Assert.True(await pauses.WaitAsync(patience));
    }

    private class TickingBase
    {
        public int Ticks { get; protected set; }

        /// <summary>
        /// The override in Ticking carries no mark of its own; the job is found through this one,
        /// and the call must still reach the override.
        /// </summary>
        [BeanScheduler(PeriodSec = 10)]
        public virtual void Tick() => throw new NotSupportedException();
    }

    private sealed class Ticking : TickingBase
    {
        public int AsyncTicks { get; private set; }

        public override void Tick() => Ticks++;

        [BeanScheduler]
        public async Task TickAsync()
        {
            // Forces a real suspension, so the count is right only if the job awaits the task
            // before it reports.
            await Task.Yield();
            AsyncTicks++;
        }
    }

    private sealed class WithParameter
    {
        [BeanScheduler]
        public void Tick(int ms) => _ = ms;
    }

    private sealed class AsyncVoid
    {
        [BeanScheduler]
        public async void Tick() => await Task.Yield();
    }

    private sealed class PlainTask
    {
        [BeanScheduler]
        public Task Tick() => Task.CompletedTask;
    }
}
