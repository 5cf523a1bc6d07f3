/*
 * Makes the log back end itself fail and checks that workers and periodic jobs go on regardless,
 * with records ending up on the console. An error whose message is LogRecorder.Poison makes the
 * recording back end throw. The log factory and the console belong to the whole process, so the
 * class joins a collection whose tests don't run side by side, and the factory is set back after
 * each change.
 */
using Framework.Tests.Core;
using nerithbase.zorv.scheduler;
using zorv.log;
using zorv.scheduler;

namespace Framework.Tests.Services;

[Collection(StaticSettings.Name)]
public class FailingLogTests
{
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(60);

    [Fact]
    public void WorkersGoOnAndTheRecordsReachStandardError()
    {
        string told = string.Concat(ConsoleCapture.Error(() =>
        {
            var executor = new SingleThreadExecutor("failing log");
            executor.Start();
            Survives(command => executor.Execute(command));
            executor.Stop();

            var scheduler = new SingleThreadScheduler("failing log");
            scheduler.Start();
            Survives(scheduler.Execute);
            // The context is current only on the scheduler's own thread, so a command has to do
            // the posting. This third route logs "run action exception".
            Survives(command => scheduler.Execute(() => SynchronizationContext.Current!.Post(_ => command(), null)));
            Assert.True(scheduler.Stop((int)patience.TotalMilliseconds));
        }));
        Assert.All(["task run exception", "task run once exception", "run action exception"], desc => Assert.Contains(desc, told));

        static void Survives(Action<Runnable> execute)
        {
            // Completes only if the worker got past both the failing command and the failing log.
            var next = new TaskCompletionSource();
            execute(() => throw new Exception(LogRecorder.Poison));
            execute(next.SetResult);
            Assert.True(next.Task.Wait(patience));
        }
    }

    [Fact]
    public void ABackEndThatCannotBeMadeGivesWayToTheConsole()
    {
        LogManager.Init(_ => throw new IOException("disk full"));
        try
        {
            FieldLogger log = null!;
            Assert.Contains("disk full", Assert.Single(ConsoleCapture.Error(() => log = FieldLogger.Guarded("worker"))));
            Assert.Contains(ConsoleCapture.Out(() => log.Warn().Log("still heard")), line => line.Contains("still heard"));
        }
        finally
        {
            LogManager.Init(LogManager.ConsoleLogFactory);
        }
    }

    [Fact]
    public void AJobRunsAgain() => ConsoleCapture.Error(() =>
    {
        // The failing factory is in force only while the manager is constructed.
        LogManager.Init(_ => new LogRecorder.Log());
        var manager = new TaskSchedulerManager();
        LogManager.Init(LogManager.ConsoleLogFactory);
        int runs = 0;
        // The first run throws and the second succeeds, so a count above one proves that the job
        // survived.
        manager.Register(() => ++runs == 1 ? throw new Exception(LogRecorder.Poison) : Task.Delay(1), "failing log", 0);
        manager.Start();
        Assert.True(SpinWait.SpinUntil(() => Volatile.Read(ref runs) > 1, patience));
        Assert.True(manager.Stop(patience));
    });
}
