namespace zorv.utils;

// Periods and game days. A game day with start hour `clock` runs from that hour to a second before it on the next day.
public static partial class TimeUtil
{
    private const int GameDayClock = 5;

    public static bool IsDiffDay(DateTime t1, DateTime t2) => t1.Date != t2.Date;

    public static bool IsDiffHour(DateTime t1, DateTime t2) => IsDiffDay(t1, t2) || t1.Hour != t2.Hour;

    public static bool IsDiffMinutes(DateTime t1, DateTime t2) => IsDiffHour(t1, t2) || t1.Minute != t2.Minute;

    public static bool IsDiff15Minutes(DateTime t1, DateTime t2) =>
        IsDiffHour(t1, t2) || t1.Minute / 15 != t2.Minute / 15;

    public static bool IsDiffDayAt5(DateTime d1, DateTime d2) => IsDiffDayByClock(d1, d2, GameDayClock);

    public static bool IsDiffDayByClock(DateTime t1, DateTime t2, int clock) =>
        IsDiffDay(ToGameDay(t1, clock), ToGameDay(t2, clock));

    public static DateTime GetDayBeginTimeByClock(DateTime t, int clock)
    {
        DateTime begin = t.Date.AddHours(clock);
        return t.Hour < clock ? begin.AddDays(-1) : begin;
    }

    public static DateTime GetDayBeginTimeByClock(long t, int clock) =>
        GetDayBeginTimeByClock(TimeStampToDateTime(t), clock);

    public static DateTime GetDayEndTimeByClock(DateTime t, int clock)
    {
        DateTime end = t.Date.AddHours(clock).AddSeconds(-1);
        return t.Hour < clock ? end : end.AddDays(1);
    }

    public static DateTime GetDayEndTimeByClock(long t, int clock) =>
        GetDayEndTimeByClock(TimeStampToDateTime(t), clock);

    /// <summary>Calendar days from the first time to the second.</summary>
    public static int GetDiffDay(DateTime t1, DateTime t2) => (t2.Date - t1.Date).Days;

    public static int GetDiffDay(long t1, long t2) => GetDiffDay(TimeStampToDateTime(t1), TimeStampToDateTime(t2));

    public static int GetDiffDayByClock(DateTime t1, DateTime t2, int clock) =>
        GetDiffDay(ToGameDay(t1, clock), ToGameDay(t2, clock));

    /// <summary>Whole hours from the second time to the first: the other way round than <c>GetDiffDay</c>.</summary>
    public static int GetDiffHour(DateTime t1, DateTime t2) => (int)((t1 - t2).Ticks / TimeSpan.TicksPerHour);

    public static int GetCreateRoleDay(DateTime createTime, DateTime nowTime) =>
        GetDiffDayByClock(createTime, nowTime, GameDayClock);

    public static int GetCreateRoleDay(long createTime, long nowTime) =>
        GetCreateRoleDay(TimeStampToDateTime(createTime), TimeStampToDateTime(nowTime));

    public static TimeRange GetTimeRangeByCreateRoleDay(long createTime, int beginDay, int endDay)
    {
        DateTime begin = GetDayBeginTimeByClock(createTime, GameDayClock);
        return new TimeRange
        {
            beginTime = DateTimeToTimeStamp(begin.AddDays(beginDay)),
            endTime = DateTimeToTimeStamp(begin.AddDays(endDay)),
        };
    }

    public static long GetEndTimeStampByDayAndClock(DateTime beginTime, int day, int clock) =>
        DateTimeToTimeStamp(GetDayEndTimeByClock(beginTime.Date.AddDays(day), clock));

    /// <summary>True when the last time lies before the game day that is running.</summary>
    public static bool IsDailyNeedRefresh(long lastTimestamp) =>
        lastTimestamp < 1 || TimeStampToDateTime(lastTimestamp) < GetDayBeginTimeByClock(Now, GameDayClock);

    private static DateTime ToGameDay(DateTime t, int clock) => clock < 1 ? t.Date : t.AddHours(-clock);

    /// <summary>Two times in Unix seconds.</summary>
    public struct TimeRange
    {
        public long beginTime;
        public long endTime;
    }
}
