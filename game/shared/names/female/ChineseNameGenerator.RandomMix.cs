/*
 * One roll chooses a ready-made text, a joined pair, or one of two helpers that also get a drawn
 * number. Draw leaves out its upper end, so Draw(2, 5) gives 2 to 4, and Draw(3, 7) gives 3 to 6.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>The names of those who gave up choosing one.</summary>
    internal static string GenerateRandomMixName(SeededRandom random) => RollTemplate(random) switch
    {
        <= 47 => random.Pick(RandomMix.Lazy),
        <= 59 => random.Pick(RandomMix.Which) + random.Pick(RandomMix.Thing),
        <= 71 => random.Pick(RandomMix.Dunno),
        <= 83 => random.Pick(RandomMix.Daze),
        <= 93 => RepeatFirstCharacter(random.Pick(RandomMix.Interj), random.Draw(2, 5)),
        _ => RandomCharacters(random, random.Draw(3, 7)),
    };

    private static class RandomMix
    {
        /// <summary>
        /// The word is drawn before the number that goes with it, as arguments are evaluated from
        /// left to right.
        /// </summary>
        public static readonly string[] Interj = WordTable.Load("female.random.interj");
        public static readonly string[] Which = WordTable.Load("female.random.which");
        public static readonly string[] Thing = WordTable.Load("female.random.thing");
        public static readonly string[] Dunno = WordTable.Load("female.random.dunno");
        public static readonly string[] Daze = WordTable.Load("female.random.daze");
        public static readonly string[] Lazy = WordTable.Load("female.random.lazy");
    }
}
