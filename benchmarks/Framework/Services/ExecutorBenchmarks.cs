/*
 * Hands 64 commands to a pool 2000 times over and waits until all 128,000 runs are done. RunAll
 * does this for all four benchmarks, which differ only in the pool and in whether it gets a
 * delegate or the command itself. Each command counts its runs down and signals a shared event on
 * its last, so the event is signalled 64 times and not on each run.
 */
using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Configs;
using zorv.log;
using zorv.scheduler;

namespace Benchmarks.Framework.Services;

/// <summary>
/// Small commands handed from one thread to a pool that keeps each on its own worker, against the class library's,
/// which doesn't. Both take functions and objects.
/// </summary>
[MemoryDiagnoser]
[GroupBenchmarksBy(BenchmarkLogicalGroupRule.ByCategory)]
public class ExecutorBenchmarks
{
    private const int Rounds = 2000;
    private const int Commands = 64;

    private readonly ThreadPoolExecutor executor = new("bench");
    private Command[] commands = null!;

    [GlobalSetup]
    public void Setup()
    {
        // Set before the pool starts, so that anything it logs goes to a log that drops it.
        LogManager.Init(_ => new NoLog());
        executor.Start(4);
        commands = [.. Enumerable.Range(0, Commands).Select(_ => new Command())];
    }

    [GlobalCleanup]
    public void Cleanup() => executor.Stop();

    [Benchmark(Baseline = true, OperationsPerInvoke = Rounds * Commands)]
    [BenchmarkCategory("Functions")]
    public void ThreadPoolFunctions() =>
        RunAll(command => ThreadPool.UnsafeQueueUserWorkItem(command.Callback, null));

    [Benchmark(OperationsPerInvoke = Rounds * Commands)]
    [BenchmarkCategory("Functions")]
    public void HashedPoolFunctions() => RunAll(command => executor.Execute(command.Function));

    /// <summary>
    /// A second baseline is allowed because the results are grouped by category.
    /// </summary>
    [Benchmark(Baseline = true, OperationsPerInvoke = Rounds * Commands)]
    [BenchmarkCategory("Objects")]
    public void ThreadPoolObjects() =>
        RunAll(command => ThreadPool.UnsafeQueueUserWorkItem(command, preferLocal: false));

    [Benchmark(OperationsPerInvoke = Rounds * Commands)]
    [BenchmarkCategory("Objects")]
    public void HashedPoolObjects() => RunAll(command => executor.Execute((IRunnable)command));

    private void RunAll(Action<Command> hand)
    {
        using var done = new CountdownEvent(Commands);
        // Comes before the first hand-over, as a worker may run a command at once and count down.
        Array.ForEach(commands, command => command.Prepare(done));
        for (int i = 0; i < Rounds; i++)
        {
            foreach (Command command in commands)
            {
                hand(command);
            }
        }

        // Has no time limit: it returns only after each command has run 2000 times.
        done.Wait();
    }

    /// <summary>Counts its own runs: a counter that all share would be all that is measured.</summary>
    private sealed class Command : IThreadPoolWorkItem, IRunnable
    {
        public readonly Runnable Function;
        public readonly WaitCallback Callback;
        private CountdownEvent done = null!;
        private int left;

        /// <summary>
        /// The delegates are made once here, so that handing a command over allocates none.
        /// </summary>
        public Command()
        {
            Function = Run;
            Callback = _ => Run();
        }

        public void Prepare(CountdownEvent done)
        {
            this.done = done;
            left = Rounds;
        }

        public void Run()
        {
            // Atomic, because the class library's pool may run one command on several threads at
            // once. Just one run sees 0.
            if (Interlocked.Decrement(ref left) == 0)
            {
                done.Signal();
            }
        }

        public void Execute() => Run();
    }

    private sealed class NoLog : ILog
    {
        public void Log(LogLevel level, string content, Exception exception)
        {
        }

        public void Log(LogLevel level, string content)
        {
        }

        public bool IsEnabled(LogLevel level) => false;
    }
}
