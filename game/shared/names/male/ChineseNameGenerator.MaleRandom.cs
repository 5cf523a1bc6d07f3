/*
 * Builds throwaway names from one roll: a ready-made text, an account with a number, or a helper's
 * output. RandomCharacters is given 4 to 7 and RepeatFirstCharacter 2 to 4, as Draw leaves out its
 * upper end.
 */
namespace zorv.utils;

public partial class ChineseNameGenerator
{
    /// <summary>Extras, placeholders and mis-clicks.</summary>
    internal static string GenerateMaleRandomName(SeededRandom random)
    {
        return RollTemplate(random) switch
        {
            <= 54 => random.Pick(MaleRandom.Extra),
            <= 69 => RandomCharacters(random, random.Draw(4, 8)),
            <= 81 => RepeatFirstCharacter(random.Pick(MaleRandom.Interj), random.Draw(2, 5)),
            <= 90 => AccountAndNumber(),
            _ => random.Pick(MaleRandom.Who),
        };

        string AccountAndNumber()
        {
            // From 1 to 9999, written without padding. It's drawn before the account word, and
            // seeded names depend on that order.
            int number = random.Draw(1, 10000);
            return random.Pick(MaleRandom.Account) + number;
        }
    }

    private static class MaleRandom
    {
        public static readonly string[] Extra = WordTable.Load("male.random.extra");
        public static readonly string[] Who = WordTable.Load("male.random.who");
        public static readonly string[] Interj = WordTable.Load("male.random.interj");
        public static readonly string[] Account = WordTable.Load("male.random.account");
    }
}
