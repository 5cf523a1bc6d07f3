/*
 * Builds a sweet name from one template roll: the switch takes the first arm whose bound isn't
 * below the roll, and that arm draws its words from the nested tables.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>Sweet and childlike: doubled syllables, sweets, small animals.</summary>
    internal static string GenerateCuteName(SeededRandom random)
    {
        return RollTemplate(random) switch
        {
            <= 51 => random.Pick(Cute.Whole),
            <= 64 => LeadAndWhole(),
            <= 77 => random.Pick(Cute.Mod) + random.Pick(Cute.Animal) + random.Pick(Cute.Tail),
            <= 87 => Twice(random.Pick(Cute.Animal)) + random.Pick(Cute.Tail),
            <= 94 => random.Pick(Cute.Mod) + random.Pick(Cute.Fruit) + random.Pick(Cute.Fruit),
            _ => Twice(random.Pick(Cute.Fruit)) + random.Pick(Cute.Tail),
        };

        string LeadAndWhole()
        {
            // Lead and whole are both drawn before ShortOr is called, so the random sequence moves
            // on by two draws whichever text comes back.
            string lead = random.Pick(Cute.Lead);
            string whole = random.Pick(Cute.Whole);
            return ShortOr(whole, lead + whole);
        }
    }

    private static class Cute
    {
        public static readonly string[] Whole = WordTable.Load("female.cute.whole");
        public static readonly string[] Lead = WordTable.Load("female.cute.lead");
        public static readonly string[] Mod = WordTable.Load("female.cute.mod");
        /// <summary>
        /// For rolls from 78 to 87 a single draw is handed to Twice, so no second animal is drawn.
        /// </summary>
        public static readonly string[] Animal = WordTable.Load("female.cute.animal");
        public static readonly string[] Fruit = WordTable.Load("female.cute.fruit");
        public static readonly string[] Tail = WordTable.Load("female.cute.tail");
    }
}
