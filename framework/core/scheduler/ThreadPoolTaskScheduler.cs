/*
 * Balances asynchronous work over a fixed set of single-thread schedulers. Every Schedule overload
 * goes through Choose, which picks the member with the fewest unfinished works and schedules there
 * under the lock. The returned task is the member's own, so outcomes come straight from it. Start
 * must run for queued work to make progress.
 */
using zorv.log;

namespace zorv.scheduler;

/// <summary>Gives each work to that of its schedulers which has the least to do.</summary>
public class ThreadPoolTaskScheduler : ITaskScheduler
{
    private static readonly FieldLogger log = FieldLogger.Guarded(nameof(ThreadPoolTaskScheduler));

    private readonly Lock monitor = new();
    private readonly string name;
    private readonly SingleThreadTaskScheduler[] schedulers;

    public ThreadPoolTaskScheduler(string name, int threadNum)
    {
        this.name = name;
        schedulers = new SingleThreadTaskScheduler[threadNum];
        for (int i = 0; i < threadNum; i++)
        {
            schedulers[i] = new SingleThreadTaskScheduler($"{name}_{i}");
        }
    }

    public void Start()
    {
        log.Info().With("name", name).Log("scheduler pool start begin");
        foreach (SingleThreadTaskScheduler scheduler in schedulers)
        {
            scheduler.Start();
        }

        log.Info().With("name", name).Log("scheduler pool start finish");
    }

    public Task Schedule(Task task) => Choose(member => member.Schedule(task));

    public Task<T> Schedule<T>(Task<T> task) => Choose(member => member.Schedule(task));

    public Task Schedule(Func<Task> funcTask) => Choose(member => member.Schedule(funcTask));

    public Task<T> Schedule<T>(Func<Task<T>> funcTask) => Choose(member => member.Schedule(funcTask));

    private TTask Choose<TTask>(Func<SingleThreadTaskScheduler, TTask> schedule)
    {
        // Choosing and handing over under one lock, so that callers see each other's choices.
        lock (monitor)
        {
            // The member raises its count before its Schedule returns, so the next caller sees it.
            // With counts 2, 0 and 1, the second member is chosen and the next caller finds 2, 1
            // and 1.
            return schedule(GetTaskScheduler());
        }
    }

    /// <summary>
    /// On a tie the first member wins. Counts fall on the members' threads without this lock, so
    /// the choice rests on a momentary view.
    /// </summary>
    private SingleThreadTaskScheduler GetTaskScheduler() =>
        schedulers.MinBy(scheduler => scheduler.PendingTaskNum)
        ?? throw new NullReferenceException("scheduler pool without members");
}
