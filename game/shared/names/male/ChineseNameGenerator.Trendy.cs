/*
 * Builds trendy labels from one roll. From 88 to 94 a guy is set between two fixed pieces; above
 * 94 two English words are drawn independently and can be the same.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>Trendy labels, exclamations and English.</summary>
    internal static string GenerateMaleTrendyName(SeededRandom random)
    {
        return RollTemplate(random) switch
        {
            <= 44 => random.Pick(Trendy.Trend),
            <= 57 => random.Pick(Trendy.English) + random.Pick(Trendy.Guy),
            <= 69 => random.Pick(Trendy.Mod) + random.Pick(Trendy.Guy),
            <= 79 => GuyAndNumber(),
            <= 87 => random.Pick(Trendy.English) + random.Pick(Trendy.Tail),
            <= 94 => "是" + random.Pick(Trendy.Guy) + "没错了",
            _ => random.Pick(Trendy.English) + random.Pick(Trendy.English),
        };

        string GuyAndNumber()
        {
            // Gives 1 to 99, since the end of 100 is left out. The number is drawn before the guy,
            // though it's written after, and moving it into the expression below would change
            // seeded names.
            int number = random.Draw(1, 100);
            return random.Pick(Trendy.Guy) + number;
        }
    }

    private static class Trendy
    {
        public static readonly string[] Trend = WordTable.Load("male.trendy.trend");
        public static readonly string[] Guy = WordTable.Load("male.trendy.guy");
        public static readonly string[] English = WordTable.Load("male.trendy.english");
        public static readonly string[] Mod = WordTable.Load("male.trendy.mod");
        public static readonly string[] Tail = WordTable.Load("male.trendy.tail");
    }
}
