using System.Diagnostics.CodeAnalysis;

namespace zorv.utils;

public static partial class ConstDefine
{
    /// <summary>
    /// The calendar of the yard track. Its reset setting is a pair of weekday (Sunday 0 or 7) and hour;
    /// a bound of 0 leaves the season open on that side.
    /// </summary>
    public class YardTrackDefine
    {
        public static bool InActive(
            DateTime checkTime, long cfgBeginTime, long cfgEndTime, IReadOnlyList<int>? constResetTime)
        {
            long now = TimeUtil.DateTimeToTimeStamp(checkTime);
            return (cfgBeginTime == 0 || now >= cfgBeginTime)
                && (cfgEndTime == 0 || now < cfgEndTime)
                && IsValidReset(constResetTime);
        }

        /// <summary>
        /// The next weekly reset, at the latest the season's end; <see cref="TimeUtil.GetStartTime"/> when the reset
        /// setting is not valid.
        /// </summary>
        public static DateTime GetRepeatTime(DateTime checkTime, long cfgEndTime, IReadOnlyList<int>? constResetTime)
        {
            if (!IsValidReset(constResetTime))
            {
                return TimeUtil.GetStartTime();
            }

            DateTime reset = TimeUtil.GetEndWeekTime(checkTime, constResetTime[0] % 7, $"{constResetTime[1]:00}:00:00");
            return cfgEndTime != 0 && TimeUtil.DateTimeToTimeStamp(reset) > cfgEndTime
                ? TimeUtil.TimeStampToDateTime(cfgEndTime)
                : reset;
        }

        private static bool IsValidReset([NotNullWhen(true)] IReadOnlyList<int>? reset) =>
            reset is [>= 0 and <= 7, >= 0 and <= 23, ..];
    }
}
