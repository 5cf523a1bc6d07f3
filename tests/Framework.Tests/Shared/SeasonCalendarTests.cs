/*
 * Tests the race and track dates with fixed instants and clock times. Where a result hangs on the
 * local zone, the test puts a LocalZone in place first and disposes it at its end. Offset and Time
 * turn the texts of the test data into values.
 */
using System.Globalization;
using Framework.Tests.Core;
using zorv.utils;
using static zorv.utils.ConstDefine;

namespace Framework.Tests.Shared;

[Collection(StaticSettings.Name)]
public class SeasonCalendarTests
{
    private const long Day = 86400;

    /// <summary>
    /// The day is the UTC date of the season's begin plus afterDays, the hour is 05:00 in the local
    /// zone. In the second case the begin is 2023-12-31 16:00 UTC, so one day on is January 1. The
    /// third passes the change to summer time, hence -04:00.
    /// </summary>
    [Theory]
    [InlineData("Asia/Shanghai", "2024-01-01T00:00:00+08:00", 1, "2024-01-01T05:00:00+08:00")]
    [InlineData("America/New_York", "2024-01-01T00:00:00+08:00", 1, "2024-01-01T05:00:00-05:00")]
    [InlineData("America/New_York", "2024-03-10T00:00:00Z", 1, "2024-03-11T05:00:00-04:00")]
    [InlineData("Pacific/Kiritimati", "2024-01-31T23:59:59Z", 0, "2024-01-31T05:00:00+14:00")]
    [InlineData("UTC", "2024-02-28T05:00:00Z", 2, "2024-03-01T05:00:00Z")]
    public void ClubRaceBeginsInTheMorningOfThePlayersOwnClock(
        string zone, string seasonBegin, int afterDays, string expected)
    {
        using var _ = new LocalZone(zone);
        DateTimeOffset begin = ClubRaceDefine.GetSeasonFirstPendingBegin(Offset(seasonBegin).ToUnixTimeSeconds(), afterDays);
        Assert.Equal(Offset(expected), begin);
        // Two DateTimeOffset values are equal when their instants are, so the offset needs its own
        // check.
        Assert.Equal(Offset(expected).Offset, begin.Offset);
    }

    /// <summary>
    /// A round includes its begin but not its end. Before the first round the answer is round 1;
    /// after the fourth the number stays at 4 while the begin moves on by four days, so day 21
    /// gives day 20.
    /// </summary>
    [Theory]
    [InlineData(-3 * Day, 1, 0)]
    [InlineData(0, 1, 0)]
    [InlineData(4 * Day - 1, 1, 0)]
    [InlineData(4 * Day, 2, 4)]
    [InlineData(16 * Day - 1, 4, 12)]
    [InlineData(16 * Day, 4, 16)]
    [InlineData(21 * Day, 4, 20)]
    public void ClubRaceRoundsLastFourDays(long secondsAfterBegin, int round, int beginDay)
    {
        using var _ = new LocalZone("Asia/Shanghai");
        long seasonBegin = Offset("2024-01-01T00:00:00+08:00").ToUnixTimeSeconds();
        DateTimeOffset first = Offset("2024-01-01T05:00:00+08:00");
        long begin = first.ToUnixTimeSeconds() + beginDay * Day;
        Assert.Equal(
            (round, begin, begin + 4 * Day),
            ClubRaceDefine.GetRound(first.AddSeconds(secondsAfterBegin), seasonBegin, 1));
    }

    /// <summary>
    /// Now is second 1000. The begin is included, the end is not, and 0 leaves that side open. The
    /// weekday goes from 0 to 7, the hour from 0 to 23.
    /// </summary>
    [Theory]
    [InlineData(0, 0, new[] { 0, 0 }, true)]
    [InlineData(0, 0, new[] { 7, 23 }, true)]
    [InlineData(0, 0, new[] { 3, 5, 9 }, true)]
    [InlineData(0, 0, new[] { 8, 5 }, false)]
    [InlineData(0, 0, new[] { 1, 24 }, false)]
    [InlineData(0, 0, new[] { -1, 5 }, false)]
    [InlineData(0, 0, new[] { 1 }, false)]
    [InlineData(0, 0, null, false)]
    [InlineData(1000, 1001, new[] { 3, 5 }, true)]
    [InlineData(1001, 0, new[] { 3, 5 }, false)]
    [InlineData(0, 1000, new[] { 3, 5 }, false)]
    public void YardTrackIsActiveWithinItsBounds(long begin, long end, int[]? reset, bool expected) =>
        Assert.Equal(expected, YardTrackDefine.InActive(DateTime.UnixEpoch.AddSeconds(1000), begin, end, reset));

    /// <summary>
    /// May 5, 2024 is a Sunday, which 0 and 7 both mean. At the very moment of a reset, the next
    /// one is a week away.
    /// </summary>
    [Theory]
    [InlineData("2024-05-05 04:59:00", 7, 5, "2024-05-05 05:00:00")]
    [InlineData("2024-05-05 05:00:00", 7, 5, "2024-05-12 05:00:00")]
    [InlineData("2024-05-05 05:00:00", 0, 5, "2024-05-12 05:00:00")]
    [InlineData("2024-05-05 05:00:00", 1, 0, "2024-05-06 00:00:00")]
    [InlineData("2024-05-05 00:00:00", 0, 0, "2024-05-12 00:00:00")]
    [InlineData("2024-05-05 05:00:00", 6, 23, "2024-05-11 23:00:00")]
    public void YardTrackResetsWeekly(string now, int weekday, int hour, string expected)
    {
        foreach (DateTimeKind kind in Enum.GetValues<DateTimeKind>())
        {
            DateTime reset = YardTrackDefine.GetRepeatTime(Time(now, kind), 0, [weekday, hour]);
            // DateTime equality ignores the kind, so it is compared beside the time.
            Assert.Equal((Time(expected, kind), kind), (reset, reset.Kind));
        }
    }

    [Theory]
    [InlineData("Asia/Shanghai")]
    [InlineData("America/New_York")]
    public void YardTrackEndsWithItsSeason(string zone)
    {
        using var _ = new LocalZone(zone);
        DateTime now = Time("2024-05-05 05:00:00", DateTimeKind.Local);
        DateTime end = now.AddDays(7);
        Assert.Equal(end, YardTrackDefine.GetRepeatTime(now, TimeUtil.DateTimeToTimeStamp(end), [0, 5]));

        // A season that ends one second before the next reset cuts the wait short.
        DateTime earlier = YardTrackDefine.GetRepeatTime(now, TimeUtil.DateTimeToTimeStamp(end) - 1, [0, 5]);
        Assert.Equal((end.AddSeconds(-1), DateTimeKind.Local), (earlier, earlier.Kind));
    }

    [Fact]
    public void YardTrackWithoutAValidResetGivesTheEpoch()
    {
        Assert.Equal(TimeUtil.GetStartTime(), YardTrackDefine.GetRepeatTime(DateTime.Now, 0, [8, 5]));
        Assert.Equal(TimeUtil.GetStartTime(), YardTrackDefine.GetRepeatTime(DateTime.Now, 0, null));
    }

    private static DateTimeOffset Offset(string text) => DateTimeOffset.Parse(text, CultureInfo.InvariantCulture);

    private static DateTime Time(string text, DateTimeKind kind) =>
        DateTime.SpecifyKind(DateTime.Parse(text, CultureInfo.InvariantCulture), kind);
}
