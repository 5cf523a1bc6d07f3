using System.Threading.Channels;
using zorv.log;
using zorv.utils;

namespace zorv.scheduler;

/// <summary>Runs commands one after the other on a thread of its own. A stopped executor stays stopped.</summary>
public class SingleThreadExecutor(string name) : IExecutor
{
    private const int StopTimeoutMs = 5000;

    private static readonly FieldLogger log = FieldLogger.Guarded(nameof(SingleThreadExecutor));

    // Holds commands of both kinds as they came, so that none needs a wrapper. Synchronous, so that a waiting worker
    // does not depend on the thread pool to be woken.
    private readonly Channel<object> tasks = Channel.CreateUnbounded<object>(
        new UnboundedChannelOptions { SingleReader = true, AllowSynchronousContinuations = true });

    private Thread? worker;
    private volatile bool stop;

    public void Start()
    {
        Args.Verify(worker is null, "thread executor already started");
        log.Info().With("name", name).Log("thread executor start begin");
        worker = new Thread(Work) { Name = name, IsBackground = true };
        worker.Start();
        log.Info().With("name", name).Log("thread executor start finish");
    }

    /// <returns>False once the executor was stopped.</returns>
    public bool Execute(Runnable cmd) => Offer(cmd);

    /// <inheritdoc cref="Execute(Runnable)"/>
    public bool Execute(IRunnable cmd) => Offer(cmd);

    /// <summary>Lets the running command finish, unless it waits for something, and drops those in the queue.</summary>
    public void Stop()
    {
        Thread running = worker ?? throw new NullReferenceException("thread executor not started");
        log.Info().With("name", name).Log("thread executor stop begin");
        stop = true;
        running.Interrupt();
        running.Join(StopTimeoutMs);
        log.Info().With("name", name).Log("thread executor stop end");
    }

    /// <param name="cmd">A <see cref="Runnable"/> or an <see cref="IRunnable"/>.</param>
    internal bool Offer(object cmd) => !stop && tasks.Writer.TryWrite(cmd);

    private void Work()
    {
        while (!stop)
        {
            try
            {
                if (!tasks.Reader.TryRead(out object? cmd))
                {
                    tasks.Reader.WaitToReadAsync().AsTask().Wait();
                }
                else if (cmd is Runnable function)
                {
                    function();
                }
                else
                {
                    ((IRunnable)cmd).Run();
                }
            }
            catch (Exception e)
            {
                log.Warn().With("thread", name).With(e).Log("task run exception");
            }
        }
    }
}
