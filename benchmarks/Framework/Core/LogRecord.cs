/*
 * Compares two ways to log the same four values, each ending in a log that keeps nothing, so that
 * building the record is measured and not its output.
 */
using BenchmarkDotNet.Attributes;
using Microsoft.Extensions.Logging;
using zorv.log;

namespace Benchmarks.Framework.Core;

/// <summary>One record of four fields, built to its text, which is then dropped.</summary>
[MemoryDiagnoser]
public class LogRecord
{
    private readonly ILogger peer = new DroppingLogger();
    private readonly FieldLogger logger = new(new DroppingLog());

    /// <summary>
    /// The values travel as an object array, so the number, the double and the bool are boxed on
    /// each call.
    /// </summary>
    [Benchmark(Baseline = true)]
    public void ExtensionsLogging() =>
        peer.LogInformation("name={Name} id={Id} elapsed={Elapsed} ok={Ok} @desc=call finished", "login", 12345L, 1.5, true);

    [Benchmark]
    public void FieldLogger() =>
        logger.Info().With("name", "login").With("id", 12345).With("elapsed", 1.5).With("ok", true).Log("call finished");

    private sealed class DroppingLog : ILog
    {
        public void Log(zorv.log.LogLevel level, string content, Exception exception)
        {
        }

        public void Log(zorv.log.LogLevel level, string content)
        {
        }

        /// <summary>
        /// Says yes, so that no check of the level can skip building the record.
        /// </summary>
        public bool IsEnabled(zorv.log.LogLevel level) => true;
    }

    private sealed class DroppingLogger : ILogger
    {
        public IDisposable? BeginScope<TState>(TState state)
            where TState : notnull => null;

        public bool IsEnabled(Microsoft.Extensions.Logging.LogLevel logLevel) => true;

        /// <summary>
        /// The text is built only when the formatter is called; without this call the baseline
        /// would leave that work out.
        /// </summary>
        public void Log<TState>(
            Microsoft.Extensions.Logging.LogLevel logLevel,
            EventId eventId,
            TState state,
            Exception? exception,
            Func<TState, Exception?, string> formatter) => formatter(state, exception);
    }
}
