/*
 * Builds everyday names from a single roll: the first arm returns a ready-made text, the next five
 * join two words, and the last sets a hobby between two fixed pieces. The bounds are inclusive and
 * tested from the top, so 61 still gives a lead and a job, and 62 a mood and a who.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>Office life, hobbies, casual replies.</summary>
    internal static string GenerateMaleDailyName(SeededRandom random) => RollTemplate(random) switch
    {
        <= 49 => random.Pick(MaleDaily.Worker),
        <= 61 => random.Pick(MaleDaily.Lead) + random.Pick(MaleDaily.Job),
        <= 72 => random.Pick(MaleDaily.Mood) + random.Pick(MaleDaily.Who),
        <= 82 => random.Pick(MaleDaily.Love) + random.Pick(MaleDaily.Hobby),
        <= 90 => random.Pick(MaleDaily.Hobby) + random.Pick(MaleDaily.Who),
        <= 96 => random.Pick(MaleDaily.When) + random.Pick(MaleDaily.Do),
        _ => "不" + random.Pick(MaleDaily.Hobby) + "会死",
    };

    private static class MaleDaily
    {
        public static readonly string[] Worker = WordTable.Load("male.daily.worker");
        public static readonly string[] Lead = WordTable.Load("male.daily.lead");
        public static readonly string[] Mood = WordTable.Load("male.daily.mood");
        public static readonly string[] Who = WordTable.Load("male.daily.who");
        public static readonly string[] Love = WordTable.Load("male.daily.love");
        /// <summary>
        /// Shared by three templates, in which it stands last, first or in the middle, so a new
        /// word must read well in each place.
        /// </summary>
        public static readonly string[] Hobby = WordTable.Load("male.daily.hobby");
        public static readonly string[] Job = WordTable.Load("male.daily.job");
        public static readonly string[] When = WordTable.Load("male.daily.when");
        public static readonly string[] Do = WordTable.Load("male.daily.do");
    }
}
