/*
 * Owns an array of single-thread workers and gives each command to the one that its hash selects.
 * Repeats of a command therefore keep their order, while commands on other workers may run at the
 * same time. Start must come before Execute and Stop, which throw otherwise; after Stop, Start
 * builds new workers.
 */
using zorv.log;
using zorv.utils;

namespace zorv.scheduler;

/// <summary>Spreads commands over several threads; one command always runs on the same thread, in order.</summary>
public class ThreadPoolExecutor(string name) : IExecutor
{
    private static readonly FieldLogger log = FieldLogger.Guarded(nameof(ThreadPoolExecutor));

    private SingleThreadExecutor[]? workers;

    private SingleThreadExecutor[] Workers =>
        workers ?? throw new NullReferenceException("thread pool executor not started");

    public void Start(int workerNum)
    {
        Args.Verify(workers is null, "thread pool executor already started");
        log.Info().With("name", name).Log("thread pool executor start begin");
        workers = new SingleThreadExecutor[workerNum];
        for (int i = 0; i < workerNum; i++)
        {
            workers[i] = new SingleThreadExecutor($"{name}_{i}");
            workers[i].Start();
        }

        log.Info().With("name", name).Log("thread pool executor start finish");
    }

    public bool Execute(Runnable cmd) => DoExecute(CommandHash.Of(cmd), cmd);

    /// <summary>
    /// A class that overrides GetHashCode must keep the value stable, or its commands change
    /// workers and lose their order.
    /// </summary>
    public bool Execute(IRunnable cmd) => DoExecute(cmd.GetHashCode(), cmd);

    public void Stop()
    {
        log.Info().With("name", name).Log("thread pool executor stop begin");
        foreach (SingleThreadExecutor worker in Workers)
        {
            // Each worker is joined before the next is told to stop, for up to 5 s, so four stuck
            // workers take about 20 s.
            worker.Stop();
        }

        workers = null;
        log.Info().With("name", name).Log("thread pool executor stop finish");
    }

    private bool DoExecute(int hash, object cmd)
    {
        SingleThreadExecutor[] running = Workers;
        return running[CommandHash.WorkerIndex(hash, running.Length)].Offer(cmd);
    }
}
