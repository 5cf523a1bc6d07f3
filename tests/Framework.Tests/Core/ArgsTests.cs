/*
 * Checks Verify, which throws, Check, which only logs, and FinishTask, which reports a failed task
 * on standard error. The console is shared by the whole process, so capturing it needs the
 * collection, whose tests don't run beside each other.
 */
using zorv.exception;
using zorv.utils;

namespace Framework.Tests.Core;

[Collection(StaticSettings.Name)]
public class ArgsTests
{
    [Fact]
    public void VerifyRaisesItsMessage()
    {
        Args.Verify(true);
        Assert.Equal("logic error", Assert.Throws<ArgsException>(() => Args.Verify(false)).Message);
        Assert.Equal("m", Assert.Throws<ArgsException>(() => Args.Verify(false, "m")).Message);
    }

    [Fact]
    public void CheckOnlyLogsTheStack()
    {
        string text = string.Join('\n', ConsoleCapture.Out(() =>
        {
            Args.Check(true);
            Args.Check(false);
        }));
        Assert.StartsWith("stack=", text);
        // The logged stack has to reach back to the caller, which is this test.
        Assert.Contains(nameof(CheckOnlyLogsTheStack), text);
        Assert.EndsWith(" @desc=logic check error ", text);
        Assert.Contains(" message=queue is empty @desc=", string.Join('\n', ConsoleCapture.Out(() => Args.Check(false, "queue is empty"))));
    }

    [Fact]
    public void AFailedTaskLeftAloneIsWrittenToStandardError()
    {
        Assert.Empty(ConsoleCapture.Error(() => TaskUtils.FinishTask(Task.CompletedTask)));
        // Only the first line is compared; what may follow it is left open.
        Assert.Equal(["System.Exception: why"],
            ConsoleCapture.Error(() => TaskUtils.FinishTask(Task.FromException(new Exception("why"))))[..1]);
    }
}
