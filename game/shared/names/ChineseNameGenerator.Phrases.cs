namespace zorv.utils;

// The names that are put together from parts of speech.
public partial class ChineseNameGenerator
{
    private const int MaxClubNameLength = 5;

    private static readonly string[] surnames = WordTable.Load(nameof(surnames));
    private static readonly string[] firstNames = WordTable.Load(nameof(firstNames));
    private static readonly string[] adjectives = WordTable.Load(nameof(adjectives));
    private static readonly string[] shortAdjectives = WordTable.Load(nameof(shortAdjectives));
    private static readonly string[] careers = WordTable.Load(nameof(careers));
    private static readonly string[] nouns = WordTable.Load(nameof(nouns));
    private static readonly string[] shortNouns = WordTable.Load(nameof(shortNouns));

    private static readonly string[] quildorConnectors = ["的", "之", "与"];
    private static readonly string[] quildorAdjectives = WordTable.Load(nameof(quildorAdjectives));
    private static readonly string[] quildorVerbs = WordTable.Load(nameof(quildorVerbs));
    private static readonly string[] quildorLocations = WordTable.Load(nameof(quildorLocations));
    private static readonly string[] quildorNouns = WordTable.Load(nameof(quildorNouns));
    private static readonly string[] quildorHelpers = WordTable.Load(nameof(quildorHelpers));

    private static readonly string[] clubWordBank = WordTable.Load(nameof(clubWordBank));
    private static readonly string[] ClubSuffixes = WordTable.Load(nameof(ClubSuffixes));

    internal static string GenerateQuildorName(SeededRandom random)
    {
        int pattern = random.Draw(0, 8);
        string link = random.Pick(quildorConnectors);
        return pattern switch
        {
            0 => random.Pick(quildorAdjectives) + link + random.Pick(quildorNouns),
            1 => random.Pick(quildorVerbs) + link + random.Pick(quildorNouns),
            2 => random.Pick(quildorLocations) + link + random.Pick(quildorNouns),
            3 => random.Pick(quildorNouns) + link + random.Pick(quildorNouns),
            4 => random.Pick(quildorHelpers) + random.Pick(quildorNouns),
            5 => random.Pick(quildorHelpers) + random.Pick(quildorAdjectives) + random.Pick(quildorNouns),
            6 => random.Pick(quildorAdjectives) + link + random.Pick(quildorVerbs) + random.Pick(quildorNouns),
            _ => random.Pick(quildorLocations) + link + random.Pick(quildorAdjectives) + random.Pick(quildorNouns),
        };
    }

    internal static string GenerateTraditionName(SeededRandom random)
    {
        string name = random.Pick(surnames);
        for (int count = random.Draw(1, 3); count > 0; count--)
        {
            name += random.Pick(firstNames);
        }

        return name;
    }

    internal static string GenerateInterestName(SeededRandom random) => random.Draw(5) switch
    {
        0 => random.Pick(adjectives) + random.Pick(nouns),
        1 => random.Pick(nouns) + "的" + random.Pick(nouns),
        2 => random.Pick(shortAdjectives) + random.Pick(adjectives) + random.Pick(shortNouns),
        3 => random.Pick(adjectives) + random.Pick(surnames) + random.Pick(careers),
        _ => random.Pick(surnames) + random.Pick(careers) + "的" + random.Pick(nouns),
    };

    internal static string GenerateClubName(SeededRandom random)
    {
        int target = random.Draw(2, 6);
        string name = "";
        while (name.Length < target)
        {
            string word = random.Pick(clubWordBank);
            if (name.Length + word.Length <= target)
            {
                name += word;
            }
        }

        if (random.Draw(10) <= 2 && name.Length < MaxClubNameLength)
        {
            string suffix = random.Pick(ClubSuffixes);
            if (name.Length + suffix.Length <= MaxClubNameLength)
            {
                name += suffix;
            }
        }

        return name;
    }
}
