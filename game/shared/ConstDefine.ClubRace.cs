namespace zorv.utils;

public static partial class ConstDefine
{
    /// <summary>The calendar of the club race: four rounds of four days.</summary>
    public class ClubRaceDefine
    {
        public const int MaxRound = 4;
        public const int OneRoundDays = 4;
        public const int PendingDay = 1;

        private const int DayBeginHour = 5;
        private const long SecondsPerDay = 86400;

        /// <summary>
        /// The round of <paramref name="now"/> and its bounds in Unix seconds. After the last round the number stays,
        /// while the bounds move on.
        /// </summary>
        public static (int round, long begin, long end) GetRound(DateTimeOffset now, long seasonBegin, int afterSeasonDay)
        {
            const long roundSeconds = OneRoundDays * SecondsPerDay;
            long firstBegin = GetSeasonFirstPendingBegin(seasonBegin, afterSeasonDay).ToUnixTimeSeconds();
            long roundsPassed = Math.Max(now.ToUnixTimeSeconds() - firstBegin, 0) / roundSeconds;
            long begin = firstBegin + roundsPassed * roundSeconds;
            return ((int)Math.Min(roundsPassed + 1, MaxRound), begin, begin + roundSeconds);
        }

        /// <summary>05:00 on the player's own clock, on the UTC date that many days after the season's begin.</summary>
        public static DateTimeOffset GetSeasonFirstPendingBegin(long seasonBegin, int afterSeasonDay)
        {
            DateTime date = DateTimeOffset.FromUnixTimeSeconds(seasonBegin + afterSeasonDay * SecondsPerDay).Date;
            return new DateTimeOffset(date.AddHours(DayBeginHour));
        }
    }
}
