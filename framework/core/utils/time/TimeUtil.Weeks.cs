using System.Globalization;

namespace zorv.utils;

// Weeks begin on Monday.
public static partial class TimeUtil
{
    public static DateTime StartOfWeekMonday(DateTime dt) => dt.Date.AddDays(-DaysSinceMonday(dt));

    public static bool IsDiffWeek(DateTime t1, DateTime t2) => StartOfWeekMonday(t1) != StartOfWeekMonday(t2);

    public static bool IsDiffWeekByClock(DateTime t1, DateTime t2, int clock) =>
        IsDiffWeek(ToGameDay(t1, clock), ToGameDay(t2, clock));

    /// <summary>The weekday of the running game day, Monday 1 to Sunday 7.</summary>
    public static int GetCurrentWeekValue() => DaysSinceMonday(GetDayBeginTimeByClock(Now, GameDayClock)) + 1;

    /// <summary>True when the last refresh lies before the game week that is running.</summary>
    public static bool IsWeeklyNeedRefresh(DateTime lastRefreshTime) =>
        lastRefreshTime < StartOfWeekMonday(GetDayBeginTimeByClock(Now, GameDayClock)).AddHours(GameDayClock);

    /// <summary>
    /// Year and week, as 202452, of the Monday that opened the week. The week is counted in that Monday's own year:
    /// one that begins in the last days of December is week 53, and the year after it has no week 1.
    /// </summary>
    public static int GetUniqueWeekNumber(DateTime dateTime, TimeSpan weeklyStartTime)
    {
        DateTime monday = StartOfWeekMonday(dateTime) + weeklyStartTime;
        if (dateTime < monday)
        {
            monday = monday.AddDays(-7);
        }

        int week = CultureInfo.InvariantCulture.Calendar.GetWeekOfYear(
            monday, CalendarWeekRule.FirstFourDayWeek, DayOfWeek.Monday);
        return monday.Year * 100 + week;
    }

    /// <summary>The next moment on that weekday (Sunday 0 to Saturday 6) and time of day, midnight for no time.</summary>
    public static DateTime GetEndWeekTime(DateTime currTime, int dayWeek, string? hourMinuteSecond)
    {
        DateTime end = currTime.Date;
        if (TimeSpan.TryParse(hourMinuteSecond, CultureInfo.InvariantCulture, out TimeSpan time)
            && time >= TimeSpan.FromSeconds(1))
        {
            end = end.AddSeconds(time.Ticks / TimeSpan.TicksPerSecond);
        }

        int days = (dayWeek - (int)currTime.DayOfWeek + 7) % 7;
        if (days == 0 && end <= currTime)
        {
            days = 7;
        }

        return end.AddDays(days);
    }

    /// <summary>The end that <see cref="GetEndWeekTime"/> gives, in Unix seconds.</summary>
    public static long CalcEndWeekTimeSeconds(DateTime currTime, int dayWeek, string? hourMinuteSecond) =>
        DateTimeToTimeStamp(GetEndWeekTime(currTime, dayWeek, hourMinuteSecond));

    /// <summary>Unix seconds of the next such weekday at that hour; today counts while its hour is still to come.</summary>
    public static long GetNextDayOfWeekAtClock(DateTime currTime, DayOfWeek eDayofWeek, int iHours)
    {
        Args.Verify(eDayofWeek is >= DayOfWeek.Sunday and <= DayOfWeek.Saturday, "param error");
        int days = (eDayofWeek - currTime.DayOfWeek + 7) % 7;
        if (days == 0 && currTime.Hour >= iHours)
        {
            days = 7;
        }

        return DateTimeToTimeStamp(currTime.Date.AddDays(days).AddHours(iHours));
    }

    private static int DaysSinceMonday(DateTime t) => ((int)t.DayOfWeek + 6) % 7;
}
