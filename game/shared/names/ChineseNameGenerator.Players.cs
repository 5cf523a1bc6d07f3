namespace zorv.utils;

// Names like those that players choose. Each style has a builder with word tables of its own.
public partial class ChineseNameGenerator
{
    private const int MaxJoinedLength = 8;
    private const string LettersAndDigits = "abcdefghijklmnopqrstuvwxyz0123456789";

    internal static string GenerateSimilarRealPlayerName(SeededRandom random, int iSex)
    {
        int roll = random.Draw(100);
        string name = iSex == 1
            ? roll switch
            {
                < 85 => GenerateFemaleName(random),
                < 95 => GenerateNeutralName(random),
                _ => GenerateMaleName(random),
            }
            : roll switch
            {
                < 60 => GenerateMaleName(random),
                < 80 => GenerateNeutralName(random),
                _ => GenerateFemaleName(random),
            };
        return PostProcessName(name, random);
    }

    internal static string GenerateFemaleName(SeededRandom random) => random.Draw(1000) switch
    {
        < 250 => GenerateCuteName(random),
        < 420 => GenerateLiteraryName(random),
        < 560 => GenerateDailyName(random),
        < 680 => GenerateFunnyName(random),
        < 780 => GenerateEnglishMixName(random),
        < 860 => GenerateAncientName(random),
        < 920 => GenerateFandomStyleName(random),
        _ => GenerateRandomMixName(random),
    };

    internal static string GenerateMaleName(SeededRandom random) => random.Draw(1000) switch
    {
        < 220 => GenerateMasculineName(random),
        < 400 => GenerateGamerName(random),
        < 540 => GenerateMaleFunnyName(random),
        < 660 => GenerateMaleDailyName(random),
        < 760 => GenerateMaleLiteraryName(random),
        < 850 => GenerateMaleTrendyName(random),
        < 920 => GenerateMaleEnglishName(random),
        _ => GenerateMaleRandomName(random),
    };

    /// <summary>Every female and male style begins with a draw that is thrown away.</summary>
    private static int RollTemplate(SeededRandom random)
    {
        random.Draw(10);
        return random.Draw(100);
    }

    private static string ShortOr(string fallback, string joined) =>
        joined.Length <= MaxJoinedLength ? joined : fallback;

    private static string Twice(string word) => word + word;

    private static string RepeatFirstCharacter(string word, int count) => new(word[0], count);

    private static string RandomCharacters(SeededRandom random, int count)
    {
        char[] text = new char[count];
        for (int i = 0; i < count; i++)
        {
            text[i] = LettersAndDigits[random.Draw(LettersAndDigits.Length)];
        }

        return new string(text);
    }
}
