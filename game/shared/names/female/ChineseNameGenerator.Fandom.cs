/*
 * Builds fan slang from one template roll; only the longest pattern checks its length here, and
 * falls back to a shorter one.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>Slang of anime, games and fan clubs.</summary>
    internal static string GenerateFandomStyleName(SeededRandom random)
    {
        return RollTemplate(random) switch
        {
            <= 59 => random.Pick(Fandom.Trope),
            <= 75 => random.Pick(Fandom.Super) + random.Pick(Fandom.Role),
            <= 89 => random.Pick(Fandom.Role) + random.Pick(Fandom.Honorific),
            _ => SuperModRole(),
        };

        string SuperModRole()
        {
            string name = random.Pick(Fandom.Super) + random.Pick(Fandom.Mod) + random.Pick(Fandom.Role);
            // Length counts UTF-16 units. A name that is too long is dropped whole, and the
            // fallback draws a new super and role, so this path takes five draws in place of
            // three; changing MaxJoinedLength therefore changes seeded names.
            return name.Length <= MaxJoinedLength ? name : random.Pick(Fandom.Super) + random.Pick(Fandom.Role);
        }
    }

    private static class Fandom
    {
        public static readonly string[] Trope = WordTable.Load("female.fandom.trope");
        public static readonly string[] Super = WordTable.Load("female.fandom.super");
        public static readonly string[] Mod = WordTable.Load("female.fandom.mod");
        public static readonly string[] Role = WordTable.Load("female.fandom.role");
        public static readonly string[] Honorific = WordTable.Load("female.fandom.honorific");
    }
}
