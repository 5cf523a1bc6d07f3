/*
 * Builds names of strength from one roll, which combines a prefix, a core and a suffix in several
 * ways; rolls of 73 to 81 use all three.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>Strength: beasts, weapons, heroes, brothers.</summary>
    internal static string GenerateMasculineName(SeededRandom random) => RollTemplate(random) switch
    {
        <= 49 => random.Pick(Masculine.Strong),
        <= 61 => random.Pick(Masculine.Core) + random.Pick(Masculine.Suffix),
        <= 72 => random.Pick(Masculine.Pre) + random.Pick(Masculine.Core),
        <= 81 => random.Pick(Masculine.Pre) + random.Pick(Masculine.Core) + random.Pick(Masculine.Suffix),
        <= 89 => Twice(random.Pick(Masculine.Core)),
        <= 95 => random.Pick(Masculine.Title) + random.Pick(Masculine.Suffix),
        _ => Twice("是" + random.Pick(Masculine.Core)),
    };

    private static class Masculine
    {
        public static readonly string[] Strong = WordTable.Load("male.masculine.strong");
        public static readonly string[] Pre = WordTable.Load("male.masculine.pre");
        /// <summary>
        /// Used by five of the seven patterns. Above 95 the fixed 是 is joined to one drawn core
        /// before Twice is called, so both go in as a single text.
        /// </summary>
        public static readonly string[] Core = WordTable.Load("male.masculine.core");
        public static readonly string[] Suffix = WordTable.Load("male.masculine.suffix");
        public static readonly string[] Title = WordTable.Load("male.masculine.title");
    }
}
