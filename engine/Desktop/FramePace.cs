namespace Engine.Desktop;

/// <summary>Frames are paced by vertical sync; sleeping is the fallback where there is none.</summary>
internal static class FramePace
{
    private const float UsualRefreshRate = 60;

    /// <param name="spent">What the frame took, with any wait for the screen.</param>
    /// <param name="refreshRate">The screen's; 0 when it doesn't tell.</param>
    /// <param name="wasSynchronized">Whether the frame was shown with vertical sync on.</param>
    public static TimeSpan PauseAfter(TimeSpan spent, float refreshRate, bool wasSynchronized)
    {
        var period = TimeSpan.FromSeconds(1.0 / (refreshRate > 0 ? refreshRate : UsualRefreshRate));

        // Drivers may skip vertical sync, as for a covered window. This minimum keeps the loop from spinning, and misses no refresh.
        TimeSpan shortest = wasSynchronized ? period * 0.75 : period;
        return spent < shortest ? shortest - spent : TimeSpan.Zero;
    }
}
