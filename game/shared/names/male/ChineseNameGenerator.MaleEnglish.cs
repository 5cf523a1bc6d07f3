/*
 * Builds names around an English name. One roll chooses the pattern: four arms join two drawn
 * words directly, and three call local functions that keep a drawn name to use it again or compare
 * it.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>English names and strong words.</summary>
    internal static string GenerateMaleEnglishName(SeededRandom random)
    {
        return RollTemplate(random) switch
        {
            <= 37 => NameAndNumber(),
            <= 51 => random.Pick(MaleEnglish.Name) + random.Pick(MaleEnglish.Honor),
            <= 64 => random.Pick(MaleEnglish.Pre) + random.Pick(MaleEnglish.Name),
            <= 75 => TwoNames(),
            <= 84 => random.Pick(MaleEnglish.Rank) + random.Pick(MaleEnglish.Name),
            <= 92 => NameAndStatus(),
            _ => random.Pick(MaleEnglish.Adj) + random.Pick(MaleEnglish.Name),
        };

        string NameAndNumber()
        {
            string name = random.Pick(MaleEnglish.Name);
            return random.Draw(100) <= 39 ? name + random.Pick(MaleEnglish.Lucky) : name;
        }

        string TwoNames()
        {
            string first = random.Pick(MaleEnglish.Name);
            string second;
            // Redraws until the names differ, so draws of A, A and B give AB and take one draw
            // more than A and B. The table needs at least two different names, or the loop has no
            // end.
            do
            {
                second = random.Pick(MaleEnglish.Name);
            }
            while (second == first);
            return first + second;
        }

        string NameAndStatus()
        {
            string name = random.Pick(MaleEnglish.Name);
            // The status is drawn whichever text comes back, as arguments are evaluated before the
            // call.
            return ShortOr(name, name + " " + random.Pick(MaleEnglish.Status));
        }
    }

    private static class MaleEnglish
    {
        public static readonly string[] Name = WordTable.Load("male.english.name");
        public static readonly string[] Honor = WordTable.Load("male.english.honor");
        public static readonly string[] Pre = WordTable.Load("male.english.pre");
        public static readonly string[] Adj = WordTable.Load("male.english.adj");
        public static readonly string[] Rank = WordTable.Load("male.english.rank");
        public static readonly string[] Status = WordTable.Load("male.english.status");

        /// <summary>
        /// 7 stands twice among the 16 entries, so it's drawn about twice as often as any other.
        /// Pick scales by the table's length, so dropping an entry would shift other seeded numbers
        /// too.
        /// </summary>
        public static readonly int[] Lucky =
            [1, 7, 8, 11, 23, 24, 66, 77, 88, 99, 7, 520, 666, 777, 888, 999];
    }
}
