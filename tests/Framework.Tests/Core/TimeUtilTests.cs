/*
 * Checks time stamps, game days that begin at five, week numbers and timers against a clock set by
 * hand. SetNow sets the zone and then the clock, and At and Stamp turn texts into local times and
 * Unix seconds. As Stamp depends on the current zone, it has to be called after SetNow. The clock,
 * zone and culture are shared by the whole process, so Dispose restores them after each test case
 * and the collection keeps other tests from running meanwhile.
 */
using System.Globalization;
using Framework.Tests.Shared;
using Microsoft.Extensions.Time.Testing;
using zorv.concurrent;
using zorv.exception;
using zorv.utils;

namespace Framework.Tests.Core;

[Collection(StaticSettings.Name)]
public sealed class TimeUtilTests : IDisposable
{
    // Another calendar and other separators: no text may depend on them.
    private readonly LocalCulture culture = new("ar-SA");
    /// <summary>
    /// Stays null in tests that never call SetNow; those run in the machine's own zone.
    /// </summary>
    private LocalZone? zone;

    /// <summary>
    /// Shanghai keeps one offset through the dates used here, while New York moves its clocks
    /// forward on 2024-03-10.
    /// </summary>
    public static TheoryData<string> Zones => ["Asia/Shanghai", "America/New_York"];

    public void Dispose()
    {
        culture.Dispose();
        zone?.Dispose();
        TimeUtil.Clock = TimeProvider.System;
    }

    [Theory]
    [MemberData(nameof(Zones))]
    public void ClocksAndTimeStampsAgree(string zoneId)
    {
        SetNow(zoneId, "2024-03-07 12:34:56.789");
        DateTime now = At("2024-03-07 12:34:56.789");
        // The expected values come from the framework, not from TimeUtil, so a shared mistake
        // cannot hide.
        DateTime utc = TimeZoneInfo.ConvertTimeToUtc(now, TimeZoneInfo.FindSystemTimeZoneById(zoneId));
        var unix = new DateTimeOffset(utc);

        Assert.Equal(unix.ToUnixTimeMilliseconds(), TimeUtil.GetTickCount());
        // A DateTime without a kind is read as local time and one marked as UTC as such, so both
        // forms must give the same stamp.
        Assert.Equal(unix.ToUnixTimeMilliseconds(), TimeUtil.GetTickCount(now));
        Assert.Equal(unix.ToUnixTimeMilliseconds(), TimeUtil.GetTickCount(utc));
        Assert.Equal(unix.ToUnixTimeMilliseconds(), TimeUtil.DateTimeToLongTimeStamp(now));
        Assert.Equal(unix.ToUnixTimeSeconds(), TimeUtil.DateTimeToTimeStamp(utc));
        Assert.Equal(utc, TimeUtil.FromUtcTickMs(TimeUtil.GetUtcTickMs()));
        Assert.Equal(At("2024-03-07 12:34:56"), TimeUtil.TimeStampToDateTime(unix.ToUnixTimeSeconds()));
        Assert.Equal(unix.ToUnixTimeSeconds(), TimeUtil.StringToTimeStamp("2024-03-07 12:34:56"));
        Assert.Equal(1, TimeUtil.StringToTimeStamp("1970-01-01T00:00:01Z"));
        // Unreadable text gives 0, the same result as the start of 1970.
        Assert.Equal(0, TimeUtil.StringToTimeStamp("no date"));
        Assert.Equal("2024-03-07 12:34:56", TimeUtil.GetStrLocalTimeSec());
        Assert.Equal("2024-03-07 12:34:56.789", TimeUtil.GetStrLocalTimeMs());
        Assert.Equal("00:00:56", TimeUtil.GetTotalTimeDesc(unix.ToUnixTimeSeconds() - 56));
        // The difference is one day and 02:03:04, but whole days are not shown.
        Assert.Equal("02:03:04", TimeUtil.GetTotalTimeDesc(At("2024-01-02 02:03:04"), At("2024-01-01 00:00:00")));

        // Before 1970 the fraction goes towards it.
        Assert.Equal(-1, TimeUtil.DateTimeToTimeStamp(TimeUtil.GetStartTime().AddSeconds(-1.5)));
    }

    /// <summary>
    /// The rows are one minute across five o'clock, nearly a full day within one game day, and the
    /// same date a year apart, which a comparison of day numbers alone would miss.
    /// </summary>
    [Theory]
    [InlineData("2024-03-10 04:59", "2024-03-10 05:00", false, true)]
    [InlineData("2024-03-10 05:00", "2024-03-11 04:59", true, false)]
    [InlineData("2023-03-10 05:00", "2024-03-10 05:00", true, true)]
    public void AGameDayBeginsAtFive(string t1, string t2, bool calendar, bool game)
    {
        Assert.Equal(calendar, TimeUtil.IsDiffDay(At(t1), At(t2)));
        Assert.Equal(calendar, TimeUtil.IsDiffDayByClock(At(t1), At(t2), 0));
        Assert.Equal(game, TimeUtil.IsDiffDayAt5(At(t1), At(t2)));
        Assert.Equal(game, TimeUtil.IsDiffDayByClock(At(t1), At(t2), 5));
        // The day of creation counts as 0.
        Assert.Equal(game, TimeUtil.GetCreateRoleDay(At(t1), At(t2)) != 0);
        Assert.Equal(game, TimeUtil.GetDayBeginTimeByClock(At(t1), 5) != TimeUtil.GetDayBeginTimeByClock(At(t2), 5));
    }

    [Fact]
    public void ShorterPeriodsDifferWithTheirOwnAndLongerOnes()
    {
        DateTime t = At("2024-03-10 10:14:59");
        Assert.False(TimeUtil.IsDiffMinutes(t, At("2024-03-10 10:14:00")));
        Assert.True(TimeUtil.IsDiffMinutes(t, At("2024-03-10 10:15:00")));
        // Quarters begin at fixed minutes, so one second is enough to change them. The later check
        // at 11:14:59 has the same quarter in another hour and must differ.
        Assert.True(TimeUtil.IsDiff15Minutes(t, At("2024-03-10 10:15:00")));
        Assert.False(TimeUtil.IsDiff15Minutes(t, At("2024-03-10 10:00:00")));
        Assert.True(TimeUtil.IsDiff15Minutes(t, At("2024-03-10 11:14:59")));
        Assert.True(TimeUtil.IsDiffHour(t, At("2024-03-11 10:14:59")));
    }

    [Fact]
    public void AGameDayHasABeginAndAnEnd()
    {
        // Half past four still belongs to the game day that began on the 9th. The end is the last
        // second inside the day, not the start of the next.
        Assert.Equal(At("2024-03-09 05:00:00"), TimeUtil.GetDayBeginTimeByClock(At("2024-03-10 04:30"), 5));
        Assert.Equal(At("2024-03-10 04:59:59"), TimeUtil.GetDayEndTimeByClock(At("2024-03-10 04:30"), 5));
        Assert.Equal(At("2024-03-10 05:00:00"), TimeUtil.GetDayBeginTimeByClock(At("2024-03-10 05:00"), 5));
        Assert.Equal(At("2024-03-11 04:59:59"), TimeUtil.GetDayEndTimeByClock(Stamp("2024-03-10 05:00"), 5));
        Assert.Equal(Stamp("2024-03-11 04:59:59"), TimeUtil.GetEndTimeStampByDayAndClock(At("2024-03-10 23:00"), 1, 5));
        // Clock 0 with no days added means the coming midnight, not the one just past.
        Assert.Equal(Stamp("2024-03-10 23:59:59"), TimeUtil.GetEndTimeStampByDayAndClock(At("2024-03-10 01:00"), 0, 0));
        TimeUtil.TimeRange range = TimeUtil.GetTimeRangeByCreateRoleDay(Stamp("2024-03-10 04:30"), 1, 3);
        // The role was created in the game day of the 9th, which is day 0. Day 1 begins on the
        // 10th, and the range ends as day 3 begins on the 12th.
        Assert.Equal((Stamp("2024-03-10 05:00"), Stamp("2024-03-12 05:00")), (range.beginTime, range.endTime));
    }

    [Fact]
    public void DifferencesHaveASign()
    {
        // Two minutes across midnight make one day; counted from five o'clock they make none.
        Assert.Equal(1, TimeUtil.GetDiffDay(At("2024-03-10 23:59"), At("2024-03-11 00:01")));
        Assert.Equal(-1, TimeUtil.GetDiffDay(Stamp("2024-03-11 00:01"), Stamp("2024-03-10 23:59")));
        Assert.Equal(0, TimeUtil.GetDiffDayByClock(At("2024-03-10 23:59"), At("2024-03-11 00:01"), 5));
        // The sign is the reverse of GetDiffDay: the first time minus the second. The half hour is
        // dropped towards zero.
        Assert.Equal(-2, TimeUtil.GetDiffHour(At("2024-03-10 10:00"), At("2024-03-10 12:30")));
    }

    /// <summary>
    /// Weekdays run from 1 for Monday to 7 for Sunday and change at five, so Monday at 04:00 is
    /// still 7. In New York the week of the first row contains the change to summer time.
    /// </summary>
    [Theory]
    [InlineData("2024-03-11 04:00", 7, "2024-03-10 05:00", "2024-03-04 05:00")]
    [InlineData("2024-03-11 05:00", 1, "2024-03-11 05:00", "2024-03-11 05:00")]
    [InlineData("2024-03-13 12:00", 3, "2024-03-13 05:00", "2024-03-11 05:00")]
    [InlineData("2024-03-17 12:00", 7, "2024-03-17 05:00", "2024-03-11 05:00")]
    public void RefreshesAreDueAtTheGameDaySAndWeekSBegin(string now, int weekday, string day, string week)
    {
        foreach (TheoryDataRow<string> zoneId in Zones)
        {
            SetNow(zoneId, now);
            Assert.Equal(weekday, TimeUtil.GetCurrentWeekValue());
            // A refresh exactly at the begin counts as done for the period, while one a second
            // earlier is due again. A stamp of 0 is always due here.
            Assert.False(TimeUtil.IsDailyNeedRefresh(Stamp(day)));
            Assert.True(TimeUtil.IsDailyNeedRefresh(Stamp(day) - 1));
            Assert.True(TimeUtil.IsDailyNeedRefresh(0));
            Assert.False(TimeUtil.IsWeeklyNeedRefresh(At(week)));
            Assert.True(TimeUtil.IsWeeklyNeedRefresh(At(week).AddSeconds(-1)));
        }
    }

    /// <summary>
    /// 1 January 2025 lies in the week of Monday 2024-12-30 and so gets 202453. The next week is
    /// already 202502, so numbers tell weeks apart but may skip a value.
    /// </summary>
    [Theory]
    [InlineData("2024-12-23 05:00", 202452)]
    [InlineData("2024-12-30 04:59", 202452)]
    [InlineData("2024-12-30 05:00", 202453)]
    [InlineData("2025-01-01 00:00", 202453)]
    [InlineData("2025-01-06 04:59", 202453)]
    [InlineData("2025-01-06 05:00", 202502)]
    [InlineData("2021-01-03 12:00", 202053)]
    [InlineData("2021-01-04 05:00", 202101)]
    public void AWeekIsCountedInTheYearOfItsMonday(string time, int number) =>
        Assert.Equal(number, TimeUtil.GetUniqueWeekNumber(At(time), TimeSpan.FromHours(5)));

    [Fact]
    public void EveryWeekHasItsOwnNumber()
    {
        DateTime monday = At("1999-12-27 00:00");
        IEnumerable<int> numbers = Enumerable.Range(0, 5000).Select(week =>
        {
            // Each day gets a different hour, so a week is sampled at seven times of day, and
            // Single demands one number for all of them.
            IEnumerable<DateTime> days = Enumerable.Range(0, 7).Select(day => monday.AddDays(7 * week + day).AddHours(day));
            return Assert.Single(days.Select(day => TimeUtil.GetUniqueWeekNumber(day, TimeSpan.Zero)).Distinct());
        });
        Assert.Equal(5000, numbers.Distinct().Count());
        Assert.True(TimeUtil.IsDiffWeek(monday, monday.AddSeconds(-1)));
        // Counted from five o'clock, Monday at midnight still belongs to the week before.
        Assert.False(TimeUtil.IsDiffWeekByClock(monday, monday.AddSeconds(-1), 5));
        Assert.Equal(At("2024-03-11 00:00"), TimeUtil.StartOfWeekMonday(At("2024-03-17 15:00")));
    }

    /// <summary>
    /// Now is Monday at 10:00, so a time of 10:00 or earlier leads to next Monday. A day part is
    /// added to Monday: 1.02:00:00 is Tuesday at 02:00. TimeSpan reads 25:00:00 as 25 days, hence 5
    /// April. Negative, unreadable and missing times count as midnight.
    /// </summary>
    [Theory]
    [InlineData("05:00:00", "2024-03-18 05:00:00")]
    [InlineData("10:00:00", "2024-03-18 10:00:00")]
    [InlineData("12:00", "2024-03-11 12:00:00")]
    [InlineData("1.02:00:00", "2024-03-12 02:00:00")]
    [InlineData("25:00:00", "2024-04-05 00:00:00")]
    [InlineData("-05:00:00", "2024-03-18 00:00:00")]
    [InlineData("soon", "2024-03-18 00:00:00")]
    [InlineData(null, "2024-03-18 00:00:00")]
    public void AWeekEndsAtTheNextSuchMoment(string? time, string end)
    {
        DateTime monday = At("2024-03-11 10:00");
        Assert.Equal(At(end), TimeUtil.GetEndWeekTime(monday, 1, time));
        Assert.Equal(Stamp(end), TimeUtil.CalcEndWeekTimeSeconds(monday, 1, time));
        // Day 0 is Sunday.
        Assert.Equal(At("2024-03-17 05:00"), TimeUtil.GetEndWeekTime(monday, 0, "05:00:00"));
    }

    /// <summary>
    /// At 12:30 the hour 12 has passed, so the same weekday means a week later. A weekday earlier
    /// in the week also moves to the next week.
    /// </summary>
    [Theory]
    [InlineData("2024-03-12 10:00", DayOfWeek.Tuesday, "2024-03-12 12:00")]
    [InlineData("2024-03-12 12:30", DayOfWeek.Tuesday, "2024-03-19 12:00")]
    [InlineData("2024-03-12 10:00", DayOfWeek.Thursday, "2024-03-14 12:00")]
    [InlineData("2024-03-12 10:00", DayOfWeek.Monday, "2024-03-18 12:00")]
    public void TheNextWeekdayCountsWholeHours(string now, DayOfWeek day, string next)
    {
        Assert.Equal(Stamp(next), TimeUtil.GetNextDayOfWeekAtClock(At(now), day, 12));
        Assert.Throws<ArgsException>(() => TimeUtil.GetNextDayOfWeekAtClock(At(now), (DayOfWeek)7, 12));
    }

    /// <summary>
    /// The result is score * 1000000 plus the seconds until Monday at five. One second after the
    /// week begins, 604799 are left, so 42 becomes 42604799. A week has 604800 seconds, so the
    /// score's digits are never touched, and of two equal scores the earlier one ranks higher.
    /// </summary>
    [Theory]
    [InlineData("2024-03-11 04:59:59", 42, 42000001)]
    [InlineData("2024-03-11 05:00:01", 42, 42604799)]
    [InlineData("2024-03-17 05:00:00", 0, 86400)]
    public void AScoreCarriesTheSecondsLeftInTheWeek(string now, long score, long stamped)
    {
        SetNow("Asia/Shanghai", now);
        Assert.Equal(stamped, Utils.AppendDateTimeToScore(score));
    }

    [Fact]
    public void ATimerTakesOneStepACallUntilItHasCaughtUp()
    {
        var timer = new TickTimer(100, 3);
        // 250 pays for two steps of 100, taken one per call, and leaves 50. The third call falls
        // short, the next 100 completes the third and last step, and after that even 1000 does
        // nothing.
        Assert.Equal([true, true, false, true, false], new long[] { 250, 0, 0, 100, 1000 }.Select(timer.Tick));
        Assert.True(timer.IsFinished);
        // A count of 0 means no limit.
        var endless = new TickTimer(100, 0);
        Assert.All(Enumerable.Range(0, 100), _ => Assert.True(endless.Tick(100)));
        Assert.Throws<ArgsException>(() => new TickTimer(0, 1));
        Assert.Throws<ArgsException>(() => new TickTimer(1, -1));
    }

    [Fact]
    public void AWaitEndsThoughTheWallClockStandsStill()
    {
        SetNow("Asia/Shanghai", "2024-03-07 12:00");
        var queue = new ArrayBlockingQueue<string>(1);
        // The fake clock does not move by itself, so a wait that measured its timeout by it would
        // never return.
        Assert.Null(queue.Pop(1));
        Assert.True(queue.Push("a", 1));
        Assert.False(queue.Push("b", 1));
    }

    private static DateTime At(string text) => DateTime.Parse(text, CultureInfo.InvariantCulture);

    /// <summary>
    /// The text carries no zone, so DateTimeOffset applies the local one, and the same text gives
    /// another number after a change of zone.
    /// </summary>
    private static long Stamp(string text) => new DateTimeOffset(At(text)).ToUnixTimeSeconds();

    private void SetNow(string zoneId, string localTime)
    {
        zone?.Dispose();
        // The new zone must be in place before the next line, which converts the local time with
        // it.
        zone = new LocalZone(zoneId);
        TimeUtil.Clock = new FakeTimeProvider(new DateTimeOffset(At(localTime)));
    }
}
