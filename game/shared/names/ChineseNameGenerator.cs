using System.Globalization;

namespace zorv.utils;

/// <summary>
/// Makes nicknames from word tables. A seed gives the same name for ever: the order of the draws, those with no use
/// included, and the order of the tables must not change.
/// </summary>
public partial class ChineseNameGenerator
{
    private const int DefaultMaxLen = 8;

    public enum NameType
    {
        /// <summary>Family name and given name.</summary>
        NT_Tradition = 0,

        /// <summary>Phrases of adjectives, things and occupations.</summary>
        NT_Interest = 1,

        /// <summary>Fabulous creatures, food and places.</summary>
        NT_Quildor = 2,

        NT_ClubName = 3,

        /// <summary>What players call themselves, by their sex.</summary>
        NT_SimilarRealPlayer = 4,
    }

    /// <param name="iParam">The player's sex for <see cref="NameType.NT_SimilarRealPlayer"/>: 1 is female.</param>
    public static string GenerateRandomName(
        int maxLen = DefaultMaxLen, NameType eType = NameType.NT_Quildor, int iParam = 0) =>
        GenerateRandomNameBySeed(0, maxLen, eType, iParam);

    /// <param name="seed">The same seed gives the same name; 0 gives another name each time.</param>
    /// <param name="maxLen">The most characters that the name may have; it is cut there.</param>
    /// <param name="iParam">The player's sex for <see cref="NameType.NT_SimilarRealPlayer"/>: 1 is female.</param>
    public static string GenerateRandomNameBySeed(
        int seed, int maxLen = DefaultMaxLen, NameType eType = NameType.NT_Quildor, int iParam = 0)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(maxLen);
        SeededRandom random = CreateRandom(seed);
        string name = eType switch
        {
            NameType.NT_Interest => GenerateInterestName(random),
            NameType.NT_Quildor => GenerateQuildorName(random),
            NameType.NT_ClubName => GenerateClubName(random),
            NameType.NT_SimilarRealPlayer => GenerateSimilarRealPlayerName(random, iParam),
            _ => GenerateTraditionName(random),
        };
        return Cut(name, maxLen);
    }

    /// <summary>A name of fabulous creatures, food and places, however long it is.</summary>
    public static string GenerateQuildorName(int seed = 0) => GenerateQuildorName(CreateRandom(seed));

    internal static string Cut(string name, int maxLen)
    {
        if (name.Length <= maxLen)
        {
            return name;
        }

        var characters = new StringInfo(name);
        return characters.LengthInTextElements <= maxLen ? name : characters.SubstringByTextElements(0, maxLen);
    }

    private static SeededRandom CreateRandom(int seed) => new(seed != 0 ? seed : Random.Shared.Next());
}
