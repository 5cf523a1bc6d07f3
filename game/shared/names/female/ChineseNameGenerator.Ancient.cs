/*
 * One roll chooses the template, and the chosen arm then draws its words from left to right out of
 * the nested class's tables.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>Classical phrases, titles of tunes, ornaments.</summary>
    internal static string GenerateAncientName(SeededRandom random) => RollTemplate(random) switch
    {
        <= 64 => random.Pick(Ancient.Phrase),
        <= 79 => random.Pick(Ancient.Adj) + random.Pick(Ancient.Nature),
        <= 93 => random.Pick(Ancient.Adj) + random.Pick(Ancient.Nature) + random.Pick(Ancient.Nature),
        _ => Twice(random.Pick(Ancient.Nature)),
    };

    private static class Ancient
    {
        public static readonly string[] Phrase = WordTable.Load("female.ancient.phrase");
        public static readonly string[] Adj = WordTable.Load("female.ancient.adj");
        /// <summary>
        /// Feeds three templates: a roll of 85 draws from it twice, independently, so both words
        /// can be the same.
        /// </summary>
        public static readonly string[] Nature = WordTable.Load("female.ancient.nature");
    }
}
