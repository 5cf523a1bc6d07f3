namespace Engine.Desktop;

/// <summary>The screen sets the pace of frames; sleeping only stands in where it doesn't.</summary>
internal static class FramePace
{
    private const float UsualRefreshRate = 60;

    /// <param name="spent">What the frame took, with any wait for the screen.</param>
    /// <param name="refreshRate">The screen's; 0 when it doesn't tell.</param>
    /// <param name="wasSynchronized">Whether the frame was shown by a driver that has promised to wait for the screen.</param>
    public static TimeSpan PauseAfter(TimeSpan spent, float refreshRate, bool wasSynchronized)
    {
        var period = TimeSpan.FromSeconds(1.0 / (refreshRate > 0 ? refreshRate : UsualRefreshRate));

        // Drivers break that promise, as for a covered window. This much keeps the loop from spinning, and misses no refresh.
        TimeSpan shortest = wasSynchronized ? period * 0.75 : period;
        return spent < shortest ? shortest - spent : TimeSpan.Zero;
    }
}
