using System.Globalization;

namespace zorv.utils;

/// <summary>The framework's clocks, time stamps and calendar rules.</summary>
public static partial class TimeUtil
{
    public const long CS_TICK_MS_RATE = TimeSpan.TicksPerMillisecond;

    public static readonly DateTime StartTime = DateTime.UnixEpoch;

    /// <summary>Milliseconds from year 1 to 1970.</summary>
    public static readonly long TimeStampStartTime = StartTime.Ticks / CS_TICK_MS_RATE;

    internal static TimeProvider Clock { get; set; } = TimeProvider.System;

    private static DateTime UtcNow => Clock.GetUtcNow().UtcDateTime;

    internal static DateTime Now => UtcNow.ToLocalTime();

    public static DateTime GetStartTime() => StartTime;

    /// <summary>Now in Unix milliseconds. It follows the wall clock, so it may jump.</summary>
    public static long GetTickCount() => GetUtcTickMs() - TimeStampStartTime;

    public static long GetTickCount(DateTime dt) =>
        dt.ToUniversalTime().Ticks / CS_TICK_MS_RATE - TimeStampStartTime;

    /// <summary>Now in milliseconds since year 1.</summary>
    public static long GetUtcTickMs() => UtcNow.Ticks / CS_TICK_MS_RATE;

    public static DateTime FromUtcTickMs(long tick) => new(tick * CS_TICK_MS_RATE);

    /// <summary>Unix seconds; a time of unspecified kind counts as local.</summary>
    public static long DateTimeToTimeStamp(DateTime dateTime) =>
        (dateTime.ToUniversalTime() - StartTime).Ticks / TimeSpan.TicksPerSecond;

    /// <summary>Unix milliseconds; a time of unspecified kind counts as local.</summary>
    public static long DateTimeToLongTimeStamp(DateTime dateTime) =>
        (dateTime.ToUniversalTime() - StartTime).Ticks / CS_TICK_MS_RATE;

    public static DateTime TimeStampToDateTime(long timeStamp) => StartTime.AddSeconds(timeStamp).ToLocalTime();

    /// <summary>Unix seconds of a date text, or 0 when it is none.</summary>
    public static long StringToTimeStamp(string? dateTimeStr) =>
        DateTime.TryParse(dateTimeStr, CultureInfo.InvariantCulture, out DateTime dateTime)
            ? DateTimeToTimeStamp(dateTime)
            : 0;

    public static string GetStrLocalTimeSec() => Now.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);

    public static string GetStrLocalTimeMs() =>
        Now.ToString("yyyy-MM-dd HH:mm:ss.fff", CultureInfo.InvariantCulture);

    /// <summary>The span as hh:mm:ss, without whole days and sign.</summary>
    public static string GetTotalTimeDesc(DateTime leftTime, DateTime rightTime) =>
        (rightTime - leftTime).ToString(@"hh\:mm\:ss", CultureInfo.InvariantCulture);

    public static string GetTotalTimeDesc(long iLastTimeStamp) =>
        GetTotalTimeDesc(TimeStampToDateTime(iLastTimeStamp), Now);
}
