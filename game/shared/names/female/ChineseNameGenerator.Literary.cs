/*
 * Builds a literary name from one roll, which selects a whole phrase or a pattern of words; each
 * Pick advances the caller's generator, so the patterns use up different numbers of draws.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>Literary phrases and words of nature.</summary>
    internal static string GenerateLiteraryName(SeededRandom random) => RollTemplate(random) switch
    {
        <= 59 => random.Pick(Literary.Phrase),
        <= 74 => random.Pick(Literary.Adj) + random.Pick(Literary.Nature),
        <= 87 => random.Pick(Literary.Verb) + random.Pick(Literary.Nature),
        <= 95 => random.Pick(Literary.Adj) + random.Pick(Literary.Nature) + random.Pick(Literary.Nature),
        _ => Twice(random.Pick(Literary.Nature)),
    };

    private static class Literary
    {
        public static readonly string[] Phrase = WordTable.Load("female.literary.phrase");
        public static readonly string[] Adj = WordTable.Load("female.literary.adj");
        /// <summary>
        /// Drawn twice for rolls from 88 to 95, but once above 95, where Twice gets the single
        /// word.
        /// </summary>
        public static readonly string[] Nature = WordTable.Load("female.literary.nature");
        public static readonly string[] Verb = WordTable.Load("female.literary.verb");
    }
}
