using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using battlelogic.clientframework;
using zorv.codec;
using zorv.framework;
using zorv.log;
using zorv.scheduler;

namespace Framework.Tests.Services;

/// <summary>Keeps what the classes listed here log. Tests run side by side: look for texts of your own.</summary>
internal static class LogRecorder
{
    /// <summary>The back end fails on a record whose error says this.</summary>
    public const string Poison = "an error that the log can't take";

    private static readonly ConcurrentQueue<string> records = new();

    /// <summary>The records that hold a text, as level, blank, record text and the error's message if there is one.</summary>
    public static string[] Find(string text) => [.. records.Where(record => record.Contains(text))];

    // Their loggers live as long as the process, so the back end must be there before their first use.
    [ModuleInitializer]
    internal static void Install()
    {
        LogManager.Init(_ => new Log());
        Type[] classes =
        [
            typeof(AsyncTaskWrap), typeof(BeanInitializer), typeof(ClientBattleSpaceStateSync), typeof(LogicBeanBuilder),
            typeof(SingleThreadExecutor), typeof(SingleThreadScheduler), typeof(SingleThreadTaskScheduler),
            typeof(ThreadPoolExecutor), typeof(ThreadPoolScheduler), typeof(ThreadPoolTaskScheduler),
            typeof(ThreadSynchronizationContext), typeof(TimeRecordRunnable), typeof(CodegenProtoSchemaBuild),
        ];
        foreach (Type type in classes)
        {
            RuntimeHelpers.RunClassConstructor(type.TypeHandle);
        }

        LogManager.Init(LogManager.ConsoleLogFactory);
    }

    internal sealed class Log : ILog
    {
        void ILog.Log(LogLevel level, string content, Exception exception) =>
            records.Enqueue(exception.Message == Poison ? throw new IOException("disk full") : $"{level} {content}{exception.Message}");

        void ILog.Log(LogLevel level, string content) => records.Enqueue($"{level} {content}");

        public bool IsEnabled(LogLevel level) => true;
    }
}
