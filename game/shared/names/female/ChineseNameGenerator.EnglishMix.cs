/*
 * Builds names around English words: a template roll leads to a ready-made mixed name or to one of
 * four local functions, which draw the main word first and keep it, because it's needed both alone
 * and joined.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>English names and words, alone or beside Chinese ones.</summary>
    internal static string GenerateEnglishMixName(SeededRandom random)
    {
        return RollTemplate(random) switch
        {
            <= 34 => NameAndNumber(),
            <= 54 => random.Pick(EnglishMix.Mixed),
            <= 74 => NameAndTail(),
            <= 89 => LeadAndName(),
            _ => TwoWords(),
        };

        string NameAndNumber()
        {
            string name = random.Pick(EnglishMix.Name);
            // Draw(100) gives 0 to 99, so 45 of the 100 values add a number; the others skip that
            // draw and leave the random sequence one step shorter.
            return random.Draw(100) <= 44 ? name + random.Pick(EnglishMix.Lucky) : name;
        }

        string NameAndTail()
        {
            string name = random.Pick(EnglishMix.Name);
            return ShortOr(name, name + random.Pick(EnglishMix.Tail));
        }

        string LeadAndName()
        {
            // The name is drawn before the lead, though it stands behind it in the text; drawing
            // in text order would change seeded names.
            string name = random.Pick(EnglishMix.Name);
            return ShortOr(name, random.Pick(EnglishMix.Lead) + name);
        }

        string TwoWords()
        {
            string word = random.Pick(EnglishMix.Word);
            return ShortOr(word, word + random.Pick(EnglishMix.Word));
        }
    }

    private static class EnglishMix
    {
        public static readonly string[] Name = WordTable.Load("female.english.name");
        public static readonly string[] Word = WordTable.Load("female.english.word");
        public static readonly string[] Mixed = WordTable.Load("female.english.mixed");
        public static readonly string[] Tail = WordTable.Load("female.english.tail");
        public static readonly string[] Lead = WordTable.Load("female.english.lead");

        public static readonly int[] Lucky =
            [1, 2, 3, 6, 7, 8, 9, 11, 12, 18, 20, 21, 22, 66, 88, 99, 520, 666, 777, 888];
    }
}
