/*
 * Checks how long FramePace.PauseAfter sleeps after a frame, in milliseconds to one decimal.
 */
using Engine.Desktop;

namespace Engine.Tests.Desktop;

public sealed class FramePaceTests
{
    /// <summary>
    /// Unsynchronized at 100 Hz, 1 ms of a 10 ms period leaves 9; a rate of 0 gives 16.7, the
    /// period of 60 Hz.
    /// </summary>
    [Theory]
    [InlineData(6.9, 144, true, 0)]
    [InlineData(12, 75, true, 0)]
    [InlineData(1, 50, true, 14)]
    [InlineData(1, 100, false, 9)]
    [InlineData(0, 0, false, 16.7)]
    [InlineData(40, 60, false, 0)]
    public void OnlyFramesThatTheScreenDidNotHoldBackSleep(double spent, float refreshRate, bool wasSynchronized, double pause) =>
        Assert.Equal(pause, FramePace.PauseAfter(TimeSpan.FromMilliseconds(spent), refreshRate, wasSynchronized).TotalMilliseconds, 1);
}
