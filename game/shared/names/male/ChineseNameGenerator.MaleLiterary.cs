/*
 * Builds an uplifting name from one roll over seven patterns. Separate Picks from the same table
 * are independent, so the pattern for 70 to 78 can draw one nature word twice, while the one for
 * 87 to 93 hands a single draw to Twice.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>Uplifting idioms, virtues, words of nature.</summary>
    internal static string GenerateMaleLiteraryName(SeededRandom random) => RollTemplate(random) switch
    {
        <= 47 => random.Pick(MaleLiterary.Phrase),
        <= 59 => random.Pick(MaleLiterary.Adj) + random.Pick(MaleLiterary.Nature),
        <= 69 => random.Pick(MaleLiterary.Verb) + random.Pick(MaleLiterary.Nature),
        <= 78 => random.Pick(MaleLiterary.Adj) + random.Pick(MaleLiterary.Nature) + random.Pick(MaleLiterary.Nature),
        <= 86 => random.Pick(MaleLiterary.Place) + random.Pick(MaleLiterary.Verb),
        <= 93 => Twice(random.Pick(MaleLiterary.Nature)),
        _ => random.Pick(MaleLiterary.Verb) + random.Pick(MaleLiterary.Place) + random.Pick(MaleLiterary.Nature),
    };

    private static class MaleLiterary
    {
        public static readonly string[] Phrase = WordTable.Load("male.literary.phrase");
        public static readonly string[] Adj = WordTable.Load("male.literary.adj");
        public static readonly string[] Nature = WordTable.Load("male.literary.nature");
        public static readonly string[] Verb = WordTable.Load("male.literary.verb");
        /// <summary>
        /// Leads the name for rolls from 79 to 86, but stands between verb and nature above 93.
        /// </summary>
        public static readonly string[] Place = WordTable.Load("male.literary.place");
    }
}
