/*
 * Builds gamer names from one template roll. The two-word arms join their parts in the order in
 * which they're drawn, while the last arm calls a local function that draws in another order than
 * it writes. A roll of 75 gives an English word and a lucky number, 90 an English word and a
 * suffix.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>Titles, ranks and positions of gamers.</summary>
    internal static string GenerateGamerName(SeededRandom random)
    {
        return RollTemplate(random) switch
        {
            <= 47 => random.Pick(Gamer.Title),
            <= 59 => random.Pick(Gamer.Super) + random.Pick(Gamer.Player),
            <= 69 => random.Pick(Gamer.Player) + random.Pick(Gamer.Arrive),
            <= 79 => random.Pick(Gamer.English) + random.Pick(Gamer.Lucky),
            <= 87 => random.Pick(Gamer.Role) + random.Pick(Gamer.Skill),
            <= 94 => random.Pick(Gamer.English) + random.Pick(Gamer.Suffix),
            _ => InvinciblePlayer(),
        };

        string InvinciblePlayer()
        {
            // The player is drawn ahead of the super that stands before it. Putting this Pick into
            // the expression below would swap the two draws and change seeded names.
            string player = random.Pick(Gamer.Player);
            return random.Pick(Gamer.Super) + "无敌" + player;
        }
    }

    private static class Gamer
    {
        public static readonly string[] Title = WordTable.Load("male.gamer.title");
        public static readonly string[] Super = WordTable.Load("male.gamer.super");
        public static readonly string[] Player = WordTable.Load("male.gamer.player");
        public static readonly string[] Arrive = WordTable.Load("male.gamer.arrive");
        public static readonly string[] English = WordTable.Load("male.gamer.english");
        public static readonly string[] Role = WordTable.Load("male.gamer.role");
        public static readonly string[] Skill = WordTable.Load("male.gamer.skill");
        public static readonly string[] Suffix = WordTable.Load("male.gamer.suffix");

        /// <summary>
        /// Pick returns an int here, and joining it to the English word writes its plain digits,
        /// without padding.
        /// </summary>
        public static readonly int[] Lucky =
            [1, 7, 8, 9, 11, 23, 24, 66, 77, 88, 99, 100, 520, 666, 777, 888, 999];
    }
}
