/*
 * Keeps a list of jobs and, between Start and Stop, one loop on the thread pool for each job.
 * Register only adds to the list; Start launches the loops, each of which pauses, runs its action,
 * reports the duration and begins again. Stop cancels the token that the loops share, waits for
 * them and clears the run state, so that a later Start launches the same jobs anew. These three
 * methods take no lock, so calls to them must not overlap.
 */
using zorv.log;
using zorv.utils;

namespace nerithbase.zorv.scheduler;

/// <summary>
/// Runs jobs again and again on the thread pool, with a fixed pause before each run. Runs of one job never overlap.
/// </summary>
public class TaskSchedulerManager(Action<string, int, long>? jobDurationObserver)
{
    private static readonly TimeSpan defaultStopTimeout = TimeSpan.FromSeconds(30);

    private readonly FieldLogger log = FieldLogger.Guarded(nameof(TaskSchedulerManager));
    private readonly List<JobItem> jobs = [];
    private readonly List<Task> activeTasks = [];
    /// <summary>
    /// Only runs longer than this are logged as slow: 3000 ms is not, 3001 ms is.
    /// </summary>
    private readonly int slowMs = 3000;
    private CancellationTokenSource? cts;

    public TaskSchedulerManager()
        : this(null)
    {
    }

    internal TimeProvider Clock { get; init; } = TimeUtil.Clock;

    /// <summary>Adds a job for the next <see cref="Start"/>.</summary>
    public void Register(Func<Task> action, string info, int intervalSec)
    {
        log.Info().With("info", info).With("intervalSec", intervalSec).Log("TaskSchedulerManager register cron task");
        jobs.Add(new JobItem { Action = action, Info = info, IntervalSec = intervalSec });
    }

    public void Start()
    {
        // A set source means started, so a second Start does nothing until Stop has cleared it.
        if (cts is not null)
        {
            return;
        }

        cts = new CancellationTokenSource();
        log.Info().With("jobs", jobs.Count).Log("task scheduler start");
        CancellationToken token = cts.Token;
        foreach (JobItem job in jobs)
        {
            activeTasks.Add(Task.Run(() => StartJob(job, token), token));
        }
    }

    public void Stop() => Stop(defaultStopTimeout);

    /// <summary>Ends all pauses at once; runs in progress go on to their end.</summary>
    /// <returns>False when a run outlived the time-out.</returns>
    public bool Stop(TimeSpan timeout)
    {
        if (cts is null)
        {
            return true;
        }

        log.Info().With("timeoutMs", (long)timeout.TotalMilliseconds).Log("scheduler stopping");
        cts.Cancel();
        bool stopped = activeTasks.Count == 0 || WaitForJobs(timeout);
        cts.Dispose();
        cts = null;
        activeTasks.Clear();
        return stopped;
    }

    private bool WaitForJobs(TimeSpan timeout)
    {
        try
        {
            if (!Task.WaitAll([.. activeTasks], timeout))
            {
                log.Error().Log("scheduler stop timeout");
                return false;
            }

            log.Info().Log("scheduler stopped");
        }
        catch (Exception e)
        {
            // A loop that was cancelled before the pool started it makes WaitAll throw. WaitAll
            // throws only once all tasks have ended, so the answer is still true.
            log.Error().With(e).Log("scheduler stop exception");
        }

        return true;
    }

    /// <summary>
    /// Catches what escapes the loop, such as the error for a negative interval, so that it ends
    /// this job alone and is logged.
    /// </summary>
    private async Task StartJob(JobItem job, CancellationToken token)
    {
        try
        {
            await RunLoop(job, token);
        }
        catch (Exception e)
        {
            log.Error().With(e).Log("job run loop failed");
        }
    }

    private async Task RunLoop(JobItem job, CancellationToken token)
    {
        while (!token.IsCancellationRequested)
        {
            try
            {
                // The interval counts from the end of the last run, not from its start: with 10 s
                // and runs of 4 s, runs start at 10, 24 and 38 s.
                await Task.Delay(TimeSpan.FromSeconds(job.IntervalSec), Clock, token);
            }
            catch (OperationCanceledException)
            {
                break;
            }

            try
            {
                // A failed run is logged and the loop goes on to the next pause. This holds for a
                // cancellation thrown by the action too; only the shared token ends the loop.
                await RunOnce(job);
            }
            catch (Exception e)
            {
                log.Error().With("info", job.Info).With(e).Log("schedule do action failed");
            }
        }

        log.Info().With("job", job.ToString()).Log("job exit run loop");
    }

    private async Task RunOnce(JobItem job)
    {
        long start = Clock.GetTimestamp();
        // An exception leaves here, so failed runs reach neither the slow check nor the observer.
        await job.Action();
        long elapsed = (long)Clock.GetElapsedTime(start).TotalMilliseconds;
        if (elapsed > slowMs)
        {
            ThreadPool.GetMaxThreads(out int max, out _);
            ThreadPool.GetAvailableThreads(out int available, out _);
            log.Warn().With("info", job.Info).With("elapsed", elapsed).With("busyWorker", max - available)
                .Log("TaskSchedulerManager RunLoop do action too slow");
        }

        jobDurationObserver?.Invoke(job.Info, job.IntervalSec, elapsed);
    }
}
