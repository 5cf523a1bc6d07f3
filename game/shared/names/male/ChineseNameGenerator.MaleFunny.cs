/*
 * Builds jokes from one roll: a ready-made text, two joined words, or words set around the fixed
 * characters 不, 本 and 但. The words come from the nested tables in the order in which they appear
 * in the name.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>Jokes at one's own cost, talk of forums and offices.</summary>
    internal static string GenerateMaleFunnyName(SeededRandom random)
    {
        return RollTemplate(random) switch
        {
            <= 51 => random.Pick(MaleFunny.Joke),
            <= 64 => random.Pick(MaleFunny.Super) + random.Pick(MaleFunny.Guy),
            <= 75 => random.Pick(MaleFunny.Mod) + random.Pick(MaleFunny.Guy),
            <= 84 => "不" + random.Pick(MaleFunny.Verb) + random.Pick(MaleFunny.Chore),
            <= 92 => GuyHimself(),
            _ => random.Pick(MaleFunny.Flaw) + "但" + random.Pick(MaleFunny.Virtue),
        };

        string GuyHimself()
        {
            string guy = random.Pick(MaleFunny.Guy);
            // The guy is drawn once and his first character repeated: 大叔 would give 大叔本大. guy[0]
            // is a single UTF-16 unit, so an entry must not be empty and must begin with a
            // character that fits in one unit.
            return guy + "本" + guy[0];
        }
    }

    private static class MaleFunny
    {
        public static readonly string[] Joke = WordTable.Load("male.funny.joke");
        public static readonly string[] Super = WordTable.Load("male.funny.super");
        public static readonly string[] Guy = WordTable.Load("male.funny.guy");
        public static readonly string[] Mod = WordTable.Load("male.funny.mod");
        public static readonly string[] Flaw = WordTable.Load("male.funny.flaw");
        public static readonly string[] Virtue = WordTable.Load("male.funny.virtue");
        public static readonly string[] Verb = WordTable.Load("male.funny.verb");
        public static readonly string[] Chore = WordTable.Load("male.funny.chore");
    }
}
