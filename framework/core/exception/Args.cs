/*
 * Tests conditions in two strengths. A failed Verify ends in an ArgsException, so the code after
 * it may rely on the condition. A failed Check ends in LogFailedCheck and returns, so the code
 * after it must cope with a false condition.
 */
using System.Diagnostics.CodeAnalysis;
using zorv.exception;
using zorv.log;

namespace zorv.utils;

/// <summary>Preconditions: <c>Verify</c> raises, <c>Check</c> only leaves a trace in the log.</summary>
public static class Args
{
    private const string CheckMessage = "check error";

    /// <summary>
    /// Guarded, so that a back end that throws doesn't turn a Check into an exception.
    /// </summary>
    private static readonly FieldLogger log = FieldLogger.Guarded("Args");

    public static void Verify([DoesNotReturnIf(false)] bool condition, string message)
    {
        if (!condition)
        {
            throw new ArgsException(message);
        }
    }

    public static void Verify([DoesNotReturnIf(false)] bool condition) => Verify(condition, "logic error");

    public static void Check(bool condition, string message)
    {
        if (!condition)
        {
            LogFailedCheck(message);
        }
    }

    public static void Check(bool condition) => Check(condition, CheckMessage);

    private static void LogFailedCheck(string message)
    {
        // Capturing a stack is dear: ask first.
        if (!log.IsEnabledDebug)
        {
            return;
        }

        ILogStub record = log.Debug().With("stack", Environment.StackTrace);
        // The default text says nothing new; only a caller's own message becomes a field.
        if (message != CheckMessage)
        {
            record.With("message", message);
        }

        record.Log("logic check error");
    }
}
