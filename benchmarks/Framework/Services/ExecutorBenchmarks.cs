using BenchmarkDotNet.Attributes;
using zorv.log;
using zorv.scheduler;

namespace Benchmarks.Framework.Services;

/// <summary>Small commands handed to a pool from one thread.</summary>
[MemoryDiagnoser]
public class ExecutorBenchmarks
{
    private const int Commands = 100000;

    private readonly Counter[] counters = [.. Enumerable.Range(0, 64).Select(_ => new Counter())];
    private readonly ThreadPoolExecutor executor = new("bench");

    [GlobalSetup]
    public void Setup()
    {
        LogManager.Init(_ => new NoLog());
        executor.Start(4);
    }

    [GlobalCleanup]
    public void Cleanup() => executor.Stop();

    [Benchmark(Baseline = true, OperationsPerInvoke = Commands)]
    public void ThreadPoolOfTheClassLibrary()
    {
        using var done = new CountdownEvent(Commands);
        Counter.Done = done;
        for (int i = 0; i < Commands; i++)
        {
            ThreadPool.UnsafeQueueUserWorkItem(counters[i % counters.Length], preferLocal: false);
        }

        done.Wait();
    }

    [Benchmark(OperationsPerInvoke = Commands)]
    public void HashedPool()
    {
        using var done = new CountdownEvent(Commands);
        Counter.Done = done;
        for (int i = 0; i < Commands; i++)
        {
            executor.Execute(counters[i % counters.Length].Command);
        }

        done.Wait();
    }

    private sealed class Counter : IThreadPoolWorkItem
    {
        public static CountdownEvent Done = null!;

        public readonly Runnable Command;

        public Counter() => Command = Execute;

        public void Execute() => Done.Signal();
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
