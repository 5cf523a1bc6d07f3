namespace Framework.Tests.Shared;

/// <summary>Moves the whole process to another time zone; its users must not run beside other tests.</summary>
internal sealed class LocalZone : IDisposable
{
    private readonly string? before = Environment.GetEnvironmentVariable("TZ");

    public LocalZone(string zone)
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "Windows has no time zone of a process.");
        Set(zone);
    }

    public void Dispose() => Set(before);

    private static void Set(string? zone)
    {
        Environment.SetEnvironmentVariable("TZ", zone);
        TimeZoneInfo.ClearCachedData();
    }
}
