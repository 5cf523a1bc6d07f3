/*
 * Builds a joke name from one roll: up to 69 a whole joke, otherwise a super and a person, with a
 * mod drawn between them from 85 on.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>Jokes at one's own cost, puns and slang.</summary>
    internal static string GenerateFunnyName(SeededRandom random) => RollTemplate(random) switch
    {
        <= 69 => random.Pick(Funny.Joke),
        <= 84 => random.Pick(Funny.Super) + random.Pick(Funny.Person),
        _ => random.Pick(Funny.Super) + random.Pick(Funny.Mod) + random.Pick(Funny.Person),
    };

    /// <summary>
    /// All four tables load together, so one missing file makes every template fail, even those
    /// that don't use it.
    /// </summary>
    private static class Funny
    {
        public static readonly string[] Joke = WordTable.Load("female.funny.joke");
        public static readonly string[] Super = WordTable.Load("female.funny.super");
        public static readonly string[] Mod = WordTable.Load("female.funny.mod");
        public static readonly string[] Person = WordTable.Load("female.funny.person");
    }
}
