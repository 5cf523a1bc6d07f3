/*
 * Builds a status line in one pass: a roll picks one of four word patterns, and the pattern's
 * words are joined as drawn, with no check of length here.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>Status lines: what one is doing, wants or is fond of.</summary>
    internal static string GenerateDailyName(SeededRandom random) => RollTemplate(random) switch
    {
        <= 64 => random.Pick(Daily.Status),
        <= 79 => random.Pick(Daily.Adverb) + random.Pick(Daily.Act),
        <= 91 => "爱" + random.Pick(Daily.Thing) + random.Pick(Daily.Who),
        _ => random.Pick(Daily.Act) + random.Pick(Daily.Who),
    };

    private static class Daily
    {
        public static readonly string[] Status = WordTable.Load("female.daily.status");
        public static readonly string[] Adverb = WordTable.Load("female.daily.adverb");
        public static readonly string[] Act = WordTable.Load("female.daily.act");
        public static readonly string[] Thing = WordTable.Load("female.daily.thing");
        /// <summary>
        /// Ends the name for every roll above 79, after a thing up to 91 and after an act beyond
        /// that.
        /// </summary>
        public static readonly string[] Who = WordTable.Load("female.daily.who");
    }
}
