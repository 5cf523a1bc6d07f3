/*
 * Passes asynchronous work to one background thread and completes the caller's task with the
 * outcome. The Schedule overloads wrap work in a command that reports to an awaitable operation
 * and joins a list under the lock. The thread alternates between starting a pass over that list
 * and pumping its synchronization context, which brings the continuations of awaited work back to
 * it. Work scheduled before Start stays in the list until the thread runs.
 */
using zorv.log;
using zorv.utils;

namespace zorv.scheduler;

/// <summary>
/// Runs asynchronous work in the order in which it came in. Work that comes in while an earlier one waits for
/// something may run in the meantime.
/// </summary>
public class SingleThreadTaskScheduler(string name) : ITaskScheduler
{
    private const int PassPeriodMs = 10;

    private static readonly FieldLogger log = FieldLogger.Guarded(nameof(SingleThreadTaskScheduler));

    private readonly Lock monitor = new();
    private readonly ThreadSynchronizationContext syncContext = new();
    private List<RunnableTask> tasks = [];
    private Thread? worker;
    private int pendintTaskNum;

    /// <summary>How much work has not finished yet.</summary>
    public int PendingTaskNum => pendintTaskNum;

    /// <summary>Starts the thread, which runs until the process ends.</summary>
    public void Start()
    {
        Args.Verify(worker is null, "thread scheduler already started");
        log.Info().With("name", name).Log("thread scheduler start begin");
        worker = new Thread(DoWork) { IsBackground = true };
        worker.Start();
        log.Info().With("name", name).Log("thread scheduler start finish");
    }

    /// <summary>
    /// The task is not started here, only awaited on the thread.
    /// </summary>
    public Task Schedule(Task task) => Schedule(() => task);

    public Task<T> Schedule<T>(Task<T> task) => Schedule(() => task);

    public async Task Schedule(Func<Task> funcTask)
    {
        var operation = new AwaitableAsyncOperation();
        // A failure reaches the operation as the exception's text, not as the exception object.
        ExecuteAsync(funcTask, _ => operation.NotifyResult(), operation.NotifyException);
        await operation;
    }

    public async Task<T> Schedule<T>(Func<Task<T>> funcTask)
    {
        var operation = new AwaitableAsyncOperation<T>();
        ExecuteAsync(funcTask, task => operation.NotifyResult(task.Result), operation.NotifyException);
        return await operation;
    }

    private void ExecuteAsync<TTask>(Func<TTask> start, Action<TTask> succeed, Action<string> fail)
        where TTask : Task
    {
        // Counted before it is queued, so that PendingTaskNum includes work that has not started.
        Interlocked.Increment(ref pendintTaskNum);
        ExecuteAsync(async () =>
        {
            try
            {
                TTask task;
                try
                {
                    task = start();
                    await task;
                }
                catch (Exception e)
                {
                    fail(e.ToString());
                    return;
                }

                // Outside the inner try, so that an exception from reporting success is not
                // reported as a failure of the work; it goes to the log in ExecueCmd.
                succeed(task);
            }
            finally
            {
                Interlocked.Decrement(ref pendintTaskNum);
            }
        });
    }

    private void ExecuteAsync(RunnableTask command)
    {
        lock (monitor)
        {
            tasks.Add(command);
        }
    }

    /// <summary>
    /// Returns to DoWork at the first await that has to wait, so that the context can be pumped. If
    /// a pass holds A and B and A waits, B starts only after A ends, while C, added later, can run
    /// in a newer pass.
    /// </summary>
    private async void ExecueCmd()
    {
        List<RunnableTask> pass;
        lock (monitor)
        {
            if (tasks.Count == 0)
            {
                return;
            }

            (pass, tasks) = (tasks, []);
        }

        foreach (RunnableTask run in pass)
        {
            try
            {
                await run();
            }
            catch (Exception e)
            {
                log.Error().With(e).Log("logic error, task run once exception");
            }
        }
    }

    private void DoWork()
    {
        // Must come before the first pass, or awaits in the work would resume on the thread pool.
        SynchronizationContext.SetSynchronizationContext(syncContext);
        while (true)
        {
            ExecueCmd();
            // Adding work does not end this wait, so on an idle thread new work may start about 10
            // ms late.
            syncContext.Update(PassPeriodMs);
        }
    }
}
