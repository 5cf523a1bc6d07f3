/*
 * Tests the structured logger from the fluent chain of fields down to the record that reaches the
 * back end. A level method gives a stub, each With adds a "key=value " pair, and Log closes the
 * record with its description and hands it to an ILog. Most tests use a recording back end and
 * compare whole records. Several check that nothing is left over from one record to the next,
 * whether the first was abandoned, nested, very long or lost to an exception. Others replace
 * static settings and have to put them back.
 */
using System.Text;
using zorv.exception;
using zorv.log;

namespace Framework.Tests.Core;

/// <summary>
/// The factory, the buffer size and the console writer are static. xUnit does not run tests of one
/// collection in parallel, so no other member of it sees them changed.
/// </summary>
[Collection(StaticSettings.Name)]
public class FieldLoggerTests
{
    /// <summary>
    /// xUnit makes a new instance for each test, so the records start empty.
    /// </summary>
    private readonly RecordingLog log = new();
    private readonly FieldLogger logger;

    public FieldLoggerTests() => logger = new FieldLogger(log);

    /// <summary>
    /// Each row is a chain of calls and the text it must add before the description. Doubles come
    /// out with at most 15 digits, as 1.0 / 3 shows, a null key or value is written as null, and
    /// text is not escaped.
    /// </summary>
    public static TheoryData<Func<ILogStub, ILogStub>, string> Fields => new()
    {
        { r => r, "" },
        { r => r.With("i", -5), "i=-5 " },
        { r => r.With("l", long.MinValue), "l=-9223372036854775808 " },
        { r => r.With("d", 0.1).With("d", 1.0 / 3).With("d", 1e20), "d=0.1 d=0.333333333333333 d=1E+20 " },
        { r => r.With("d", double.MinValue).With("d", -5e-324), "d=-1.79769313486232E+308 d=-4.94065645841247E-324 " },
        { r => r.With("b", true).With("b", false), "b=True b=False " },
        { r => r.With("t", "a=b c"), "t=a=b c " },
        { r => r.With(null, (string?)null).With("o", (object?)null).With("j", (ISerialize2Json?)null), "null=null o=null j=null " },
        { r => r.With("j", new Json()), "j={} " },
        { r => r.With("o", (object)new Version(1, 2)), "o=1.2 " },
    };

    [Theory]
    [MemberData(nameof(Fields), DisableDiscoveryEnumeration = true)]
    public void ARecordIsKeyValuePairsAndADescription(Func<ILogStub, ILogStub> add, string expected)
    {
        // Swedish number formatting uses a decimal comma, so a formatter that follows the current
        // culture would fail on 0.1.
        using var culture = new LocalCulture("sv-SE");
        add(logger.Info()).Log("done");
        Assert.Equal((LogLevel.Info, expected + "@desc=done ", null), Assert.Single(log.Records));
    }

    [Fact]
    public void ADisabledLevelWritesNothing()
    {
        var quiet = new RecordingLog(LogLevel.Warn);
        ILogStub stub = new FieldLogger(quiet).Info();
        // A disabled level gives one shared stub that ignores its fields, so nothing is formatted.
        Assert.Same(FieldLogger.LogDummy, stub.With("a", 1));
        stub.Log("x");
        Assert.Empty(quiet.Records);
    }

    [Fact]
    public void TheLastErrorThatIsOneTravelsWithTheRecord()
    {
        var second = new Exception("2");
        // A later error replaces an earlier one, but null does not. The next record has to start
        // without an error.
        logger.Error().With(new Exception("1")).With(second).With((Exception?)null).Log(null);
        logger.Error().Log("next");
        Assert.Equal([(LogLevel.Error, "@desc=null ", second), (LogLevel.Error, "@desc=next ", null)], log.Records);
    }

    [Fact]
    public void ARecordWrittenWhileAFieldIsComputedLeavesTheOuterOneWhole()
    {
        // The field "a" is already written when the argument for "b" logs a record of its own. The
        // inner record needs separate storage, and it reaches the back end first.
        logger.Warn().With("a", 1).With("b", LogAndReturn("inner")).Log("outer");
        // Without Log this record is never finished, and its field must not turn up in the next.
        logger.Info().With("lost", 1);
        logger.Info().Log("after an abandoned one");
        Assert.Equal(
            [
                (LogLevel.Debug, "x=1 @desc=inner ", null),
                (LogLevel.Warn, "a=1 b=inner @desc=outer ", null),
                (LogLevel.Info, "@desc=after an abandoned one ", null),
            ],
            log.Records);

        string LogAndReturn(string desc)
        {
            logger.Debug().With("x", 1).Log(desc);
            return desc;
        }
    }

    [Fact]
    public void ABackEndThatFailsOrLogsItselfDoesNotSpoilLaterRecords()
    {
        var failing = new FieldLogger(new FailingLog(logger));
        // The back end logs through the other logger and then throws. The exception reaches the
        // caller, and neither the field nor the error may stay behind.
        Assert.Throws<IOException>(() => failing.Info().With("a", 1).With(new Exception()).Log("lost"));
        logger.Info().Log("next");
        Assert.Equal(["@desc=from the back end ", "@desc=next "], log.Records.Select(r => r.Content));
        Assert.All(log.Records, r => Assert.Null(r.Error));
    }

    [Fact]
    public void ALongRecordIsWholeAndItsBufferIsNotKept()
    {
        string text = new string('x', 100_000);
        logger.Info().With("t", text).Log("");
        Assert.Equal($"t={text} @desc= ", log.Records[0].Content);

        // A fresh buffer of 8192 characters takes 16,384 bytes, the lower bound. Had the grown
        // buffer been kept, this record would allocate less. The count is per thread, so other
        // threads do not disturb it.
        long before = GC.GetAllocatedBytesForCurrentThread();
        logger.Info().Log("");
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 8192 * 2, 8192 * 3);
    }

    [Fact]
    public void ABufferHasALeastSize()
    {
        Assert.Equal("size must greater than 1024",
            Assert.Throws<ArgsException>(() => LogStubDefault.SetBufSize(1024)).Message);
        // 1025 is the smallest size accepted. The size is static, and the allocation test relies
        // on the 8192 set afterwards.
        LogStubDefault.SetBufSize(1025);
        LogStubDefault.SetBufSize(8192);
    }

    [Fact]
    public void ATypeFormatterServesExactlyItsType()
    {
        var formatter = new FieldLoggerFormatterKV();
        // The formatter for Exception is not used for the derived IOException, which falls to the
        // default. A null result is written as nothing, which gives "e= ".
        formatter.AddTypeFormatter(typeof(Exception), _ => null);
        formatter.SetDefaultTypeToString(value => value.GetType().Name);
        Assert.Throws<ArgumentException>(() => formatter.AddTypeFormatter(typeof(Exception), _ => ""));
        logger.SetFormater(formatter);
        logger.Info().With("e", (object)new Exception()).With("e", (object)new IOException()).Log("x");
        Assert.Equal("e= e=IOException @desc=x ", log.Records[0].Content);
    }

    [Fact]
    public void ALoggerTakesItsBackEndFromTheFactoryOnce()
    {
        var names = new List<string>();
        LogManager.Init(name =>
        {
            names.Add(name);
            return log;
        });
        FieldLogger named;
        try
        {
            // Without a name the logger is called after the class that creates it.
            named = new FieldLogger();
            _ = new FieldLogger("other");
        }
        finally
        {
            LogManager.Init(LogManager.ConsoleLogFactory);
        }

        named.Info().Log("x");
        // Writing a record has not asked the factory again, so there are still two names.
        Assert.Equal([nameof(FieldLoggerTests), "other"], names);
        Assert.Single(log.Records);
    }

    [Fact]
    public void TheConsoleGetsTheRecordAndAtMost21Errors()
    {
        var error = new Exception("e1");
        for (int i = 2; i <= 30; i++)
        {
            error = new Exception("e" + i, error);
        }

        string[] lines = ConsoleCapture.Out(() =>
        {
            new LogConsole().Log(LogLevel.Error, "content ", error);
            LogDevOps.Error(LogDevOps.ERROR_LOGIC, "ops");
        });

        // One line of content, a message and a blank line for each of 21 errors, and the last line
        // make 44. The chain runs from e30, the outermost, down to e10.
        Assert.Equal(1 + 21 * 2 + 1, lines.Length);
        Assert.Equal(["content ", "e30", "", "e29"], lines[..4]);
        Assert.Equal("code=60 @desc=ops ", lines[^1]);
    }

    private sealed class Json : ISerialize2Json
    {
        public void SerializeJson(StringBuilder builder) => builder.Append("{}");
    }

    private sealed class FailingLog(FieldLogger other) : ILog
    {
        public void Log(LogLevel level, string content, Exception exception)
        {
            other.Info().Log("from the back end");
            throw new IOException();
        }

        /// <summary>
        /// The record in the test carries an error, so this overload is not expected to be called.
        /// </summary>
        public void Log(LogLevel level, string content) => throw new NotSupportedException();

        public bool IsEnabled(LogLevel level) => true;
    }
}
