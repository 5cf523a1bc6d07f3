/*
 * Owns a fixed set of single-thread schedulers, created in the constructor and run by Start.
 * Schedule and Execute select a member by the command's hash and pass the command on, so a slow
 * command delays only those on the same member. Commands given before Start wait in their member.
 * After a Stop in which all threads ended in time, Start goes on with what the members still hold.
 */
using zorv.log;

namespace zorv.scheduler;

/// <summary>Spreads commands over several schedulers; one command always goes to the same one.</summary>
public class ThreadPoolScheduler : IScheduler
{
    private static readonly FieldLogger log = FieldLogger.Guarded(nameof(ThreadPoolScheduler));

    private readonly string name;
    private readonly SingleThreadScheduler[] schedulers;

    public ThreadPoolScheduler(string name, int threadNum)
    {
        this.name = name;
        schedulers = new SingleThreadScheduler[threadNum];
        for (int i = 0; i < threadNum; i++)
        {
            schedulers[i] = new SingleThreadScheduler($"{name}_{i}");
        }
    }

    public void Start()
    {
        log.Info().With("name", name).Log("scheduler pool start begin");
        foreach (SingleThreadScheduler scheduler in schedulers)
        {
            // Throws if this member's thread from an earlier run is still alive, which leaves the
            // members after it unstarted.
            scheduler.Start();
        }

        log.Info().With("name", name).Log("scheduler pool start finish");
    }

    /// <summary>Stops the members one after the other, each with its share of the time.</summary>
    /// <returns>Whether all of them ended in time.</returns>
    public bool Stop(int waitTimeoutMs)
    {
        bool ended = true;
        foreach (SingleThreadScheduler scheduler in schedulers)
        {
            // The division drops the remainder: 1000 ms for three members gives 333 ms each. The
            // &= still calls Stop on every member after one has answered false, which && would
            // not.
            ended &= scheduler.Stop(waitTimeoutMs / schedulers.Length);
        }

        return ended;
    }

    public SchedulerFuture Schedule(Runnable command, int periodSec) =>
        Member(CommandHash.Of(command)).Schedule(command, periodSec);

    public void Execute(Runnable command) => Member(CommandHash.Of(command)).Execute(command);

    public SchedulerFuture Schedule(IRunnable command, int periodSec) =>
        Member(command.GetHashCode()).Schedule(command, periodSec);

    public void Execute(IRunnable command) => Member(command.GetHashCode()).Execute(command);

    public SchedulerFuture Schedule(RunnableTask command, int periodSec) =>
        Member(CommandHash.Of(command)).Schedule(command, periodSec);

    /// <summary>
    /// Hashed as an object, so the same command passed as a delegate of its Run method may go to
    /// another member.
    /// </summary>
    public SchedulerFuture Schedule(IRunnableTask command, int periodSec) =>
        Member(command.GetHashCode()).Schedule(command, periodSec);

    private SingleThreadScheduler Member(int hash) => schedulers[CommandHash.WorkerIndex(hash, schedulers.Length)];
}
