/*
 * Compares the word tables embedded beside ChineseNameGenerator with a manifest embedded in the
 * test assembly, and keeps certain words out of them. ReadManifest gives one array of columns for
 * a table, and FindFaults loads that table and yields a sentence for each difference, so a failed
 * assertion lists them together.
 */
using System.Globalization;
using zorv.utils;

namespace Framework.Tests.Shared;

public class WordTableTests
{
    private const string ResourcePrefix = "nerithbase.names.";

    [Fact]
    public void TablesAreWhatTheManifestSays()
    {
        List<string[]> rows = ReadManifest();
        IEnumerable<string> tables = typeof(ChineseNameGenerator).Assembly.GetManifestResourceNames()
            .Where(name => name.StartsWith(ResourcePrefix, StringComparison.Ordinal))
            .Select(name => name[ResourcePrefix.Length..^".txt".Length]);
        // Both sides are sorted and compared whole, so a table without a row fails as well as a
        // row without a table.
        Assert.Equal(rows.Select(row => row[0]).Order(), tables.Order());
        Assert.Empty(rows.SelectMany(row => FindFaults(row[0], row[1], row[2], row[3], row[4])));
    }

    /// <summary>
    /// Whole entries are compared: a longer entry that merely contains one of these words passes.
    /// </summary>
    [Theory]
    [InlineData("quildorLocations", "云顶天宫 飞机场")]
    [InlineData("quildorAdjectives", "蓝牙")]
    [InlineData("neutralPhrases", "小日子 WiFi满格")]
    [InlineData("male.trendy.trend", "PPT战士 MBTI玩家")]
    [InlineData("clubWordBank", "开黑")]
    [InlineData("female.ancient.adj", "碧")]
    [InlineData("female.ancient.nature", "柳 雨")]
    public void WordsThatAreOwnedOrGiveOffenceAloneOrJoinedStayOut(string table, string words) =>
        Assert.Empty(WordTable.Load(table).Intersect(words.Split(' ')));

    private static List<string[]> ReadManifest()
    {
        using var reader = new StreamReader(
            typeof(WordTableTests).Assembly.GetManifestResourceStream("word-tables.csv")!);
        // With one kind of line ending no "\r" sticks to the last column, and the trimmed end
        // leaves no empty last row.
        string[] rows = reader.ReadToEnd().ReplaceLineEndings("\n").TrimEnd().Split('\n');
        // The first row holds the headings. The split knows no quotes, so a field can't contain a
        // comma.
        return [.. rows.Skip(1).Select(row => row.Split(','))];
    }

    private static IEnumerable<string> FindFaults(
        string table, string entries, string distinct, string lengths, string latin)
    {
        string[] words = WordTable.Load(table);
        if (words.Length != Number(entries))
        {
            yield return $"{table} has {words.Length} entries, not {entries}";
        }

        if (words.Distinct().Count() is var different && different != Number(distinct))
        {
            yield return $"{table} has {different} different entries, not {distinct}";
        }

        if (words.Count(word => word.Any(char.IsAsciiLetterOrDigit)) is var mixed && mixed != Number(latin))
        {
            yield return $"{table} has {mixed} entries with Latin letters or digits, not {latin}";
        }

        // The lengths are described in the form that the manifest uses for this table, so that the
        // texts can be compared.
        if (DescribeLengths(words, lengths) is var found && found != lengths)
        {
            yield return $"{table} has the lengths {found}, not {lengths}";
        }

        // This one entry has a space, which IsPlain would reject.
        foreach (string word in words.Where(word => word != "is here" && !IsPlain(word)))
        {
            yield return $"{table} has \"{word}\"";
        }
    }

    /// <summary>Some decoration marks, as "丶", are letters to Unicode.</summary>
    private static bool IsPlain(string word) =>
        word != "" && word.All(char.IsLetterOrDigit) && ChineseNameGenerator.GetActualLength(word) == word.Length;

    /// <summary>A number of words for each length, as "1:12 2:359", or only the range, as "2-5".</summary>
    private static string DescribeLengths(string[] words, string like)
    {
        var counts = words.CountBy(word => word.Length).OrderBy(pair => pair.Key).ToList();
        if (like.Contains(':'))
        {
            return string.Join(' ', counts.Select(pair => $"{pair.Key}:{pair.Value}"));
        }

        // Lengths 2, 3 and 5 give "2-5", so a gap inside the range doesn't show. At least one word
        // is needed here.
        return counts.Count == 1 ? $"{counts[0].Key}" : $"{counts[0].Key}-{counts[^1].Key}";
    }

    private static int Number(string text) => int.Parse(text, CultureInfo.InvariantCulture);
}
