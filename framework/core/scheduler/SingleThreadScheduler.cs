using zorv.log;
using zorv.utils;

namespace zorv.scheduler;

/// <summary>
/// Runs everything it is given on one thread: commands as soon as the thread gets to them, periodic tasks every given
/// number of cycles. A cycle lasts a second, plus the time that the periodic tasks take.
/// </summary>
public class SingleThreadScheduler(string name) : IScheduler
{
    private const int CycleMs = 1000;
    private const int DrainStepMs = 10;

    private static readonly FieldLogger log = FieldLogger.Guarded(nameof(SingleThreadScheduler));

    private readonly List<Runnable> tasks = [];
    private readonly List<ScheduleTask> scheduleTasks = [];
    private readonly List<ScheduleTask> newTasks = [];
    private readonly ThreadSynchronizationContext syncContext = new();
    private volatile bool isNeedStop;

    // On the monotonic clock, in milliseconds.
    private long stopTimepoint;
    private Thread? worker;
    private Thread? lastWorker;

    /// <summary>Starts the thread. What was left of an earlier run goes on.</summary>
    public void Start()
    {
        // After a stop that timed out, the old thread may still be at work.
        Args.Verify(lastWorker is not { IsAlive: true }, "thread scheduler still running");
        log.Info().With("name", name).Log("thread scheduler start begin");
        isNeedStop = false;
        worker = lastWorker = new Thread(DoWork);
        worker.Start();
        log.Info().With("name", name).Log("thread scheduler start finish");
    }

    /// <summary>
    /// Ends the thread after its current cycle, and gives asynchronous runs the rest of the time to finish.
    /// </summary>
    /// <returns>Whether the thread ended in time.</returns>
    public bool Stop(int waitTimeoutMs)
    {
        if (worker is null)
        {
            return true;
        }

        stopTimepoint = Environment.TickCount64 + waitTimeoutMs;
        isNeedStop = true;
        bool ended = worker.Join(waitTimeoutMs);
        worker = null;
        return ended;
    }

    public SchedulerFuture Schedule(Runnable command, int periodSec) =>
        AddTask(periodSec, _ =>
        {
            try
            {
                command();
                return Task.CompletedTask;
            }
            catch (Exception e)
            {
                return Task.FromException(e);
            }
        });

    public SchedulerFuture Schedule(IRunnable command, int periodSec) => Schedule(command.Run, periodSec);

    public SchedulerFuture Schedule(RunnableTask command, int periodSec) => ScheduleAsync(command, command, periodSec);

    public SchedulerFuture Schedule(IRunnableTask command, int periodSec) =>
        ScheduleAsync(command.Run, command, periodSec);

    public void Execute(Runnable command)
    {
        lock (tasks)
        {
            tasks.Add(command);
            if (tasks.Count == 1)
            {
                syncContext.Post(ExecueCmd, this);
            }
        }
    }

    public void Execute(IRunnable command) => Execute(command.Run);

    /// <param name="info">Its text names the command in the log.</param>
    private SchedulerFuture ScheduleAsync(RunnableTask command, object info, int periodSec) =>
        AddTask(periodSec, async task =>
        {
            if (!task.finished)
            {
                log.Warn().With("command", info.ToString()).Log("schedule task overload");
                return;
            }

            task.finished = false;
            try
            {
                await command();
            }
            finally
            {
                task.finished = true;
            }
        });

    private SchedulerFuture AddTask(int periodSec, Func<ScheduleTask, Task> run)
    {
        var task = new ScheduleTask(run, periodSec);
        lock (newTasks)
        {
            newTasks.Add(task);
        }

        return new SchedulerFuture(task);
    }

    private void ExecueCmd(object? state)
    {
        Runnable[] batch;
        lock (tasks)
        {
            batch = [.. tasks];
            tasks.Clear();
        }

        foreach (Runnable command in batch)
        {
            try
            {
                command();
            }
            catch (Exception e)
            {
                log.Error().With(e).Log("task run once exception");
            }
        }
    }

    private void DoWork()
    {
        SynchronizationContext.SetSynchronizationContext(syncContext);
        while (!isNeedStop)
        {
            ExecueCmd(null);
            lock (newTasks)
            {
                scheduleTasks.AddRange(newTasks);
                newTasks.Clear();
            }

            // A cancelled task leaves when its turn comes.
            scheduleTasks.RemoveAll(task => !RunWhenDue(task));
            syncContext.Update(CycleMs);
        }

        while (Environment.TickCount64 < stopTimepoint && !scheduleTasks.TrueForAll(task => task.finished))
        {
            syncContext.Update(DrainStepMs);
        }
    }

    /// <returns>False when the task was cancelled.</returns>
    private static bool RunWhenDue(ScheduleTask task)
    {
        if (task.canceled)
        {
            return false;
        }

        if (++task.NextRunTick >= task.PeriodTick)
        {
            task.NextRunTick = 0;
            TaskUtils.FinishTask(task.Command());
        }

        return true;
    }
}
