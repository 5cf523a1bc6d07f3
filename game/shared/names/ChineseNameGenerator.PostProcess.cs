using System.Globalization;

namespace zorv.utils;

// The finishing touches of a player's name: short names grow, a few get a mark, a number or odd capitals.
public partial class ChineseNameGenerator
{
    private const string decorationChars = "·丶.-_～〃々丨丿゛゜ˇˉˊˋ˙ヽヾ〆＊★☆♡♥❤♪♫✿❀◇◆□■○●△▲▽▼ ";

    private static readonly string[] fallbackNames = WordTable.Load(nameof(fallbackNames));

    private static readonly string[] singleCharPrefixes = ["小", "大", "阿", "老", "A", "是", "我是", "叫", "想", "爱"];
    private static readonly string[] singleCharSuffixes = ["儿", "子", "宝", "哥", "姐", "呀", "ya", "er", "~", "."];

    private static readonly string[] twoCharPrefixes = ["小", "大", "是", "我", "爱", "想", "要", "在", "超", "很"];
    private static readonly string[] twoCharParticles = ["呀", "吖", "ya", "啊", "哦", "嘛", "呢"];
    private static readonly string[] twoCharTitles = ["小可爱", "本人", "sama", "酱", "君", "宝宝", "baby", "崽"];

    private static readonly string[] SpecialChars = ["丶"];

    private static readonly int[] plainSuffixNumbers =
        [1, 2, 3, 6, 7, 8, 9, 0, 11, 12, 18, 20, 21, 22, 23, 66, 77, 88, 99];

    private static readonly string[] slangSuffixNumbers =
        ["520", "521", "1314", "666", "888", "999", "233", "2333", "007", "001"];

    private static readonly int[] yearSuffixNumbers = [90, 91, 92, 93, 94, 95, 96, 97, 98, 99, 0, 1, 2, 3, 4, 5];

    internal static string PostProcessName(string? name, SeededRandom random)
    {
        if (string.IsNullOrEmpty(name))
        {
            return GetRandomRealName(random);
        }

        switch (GetActualLength(name))
        {
            case 1:
                name = ExtendSingleChar(name, random);
                break;
            case 2:
                if (random.Draw(100) < 40)
                {
                    name = ExtendTwoChar(name, random);
                }

                break;
        }

        if (random.Draw(100) < 5)
        {
            name = AddDecoration(name, random);
        }

        if (random.Draw(100) == 0)
        {
            name = AddNumberSuffix(name, random);
        }

        if (random.Draw(100) < 3 && ContainsEnglish(name))
        {
            name = RandomizeCase(name, random);
        }

        return GetActualLength(name) > 1 ? name : GetRandomRealName(random);
    }

    internal static string ExtendSingleChar(string name, SeededRandom random)
    {
        string core = name.Trim();
        return random.Draw(100) switch
        {
            < 30 => random.Pick(singleCharPrefixes) + core,
            < 55 => core + random.Pick(singleCharSuffixes),
            < 75 => Twice(core),
            _ => random.Pick(singleCharPrefixes) + core + random.Pick(singleCharSuffixes),
        };
    }

    internal static string ExtendTwoChar(string name, SeededRandom random) => random.Draw(100) switch
    {
        < 35 => random.Pick(twoCharPrefixes) + name,
        < 65 => name + random.Pick(twoCharParticles),
        < 80 => name + random.Pick(twoCharTitles),
        _ => name,
    };

    internal static string AddDecoration(string name, SeededRandom random)
    {
        if (random.Draw(100) >= 30)
        {
            return name;
        }

        string mark = random.Pick(SpecialChars);
        return random.Draw(100) switch
        {
            < 40 when name.Length >= 2 => name.Insert(random.Draw(1, name.Length), mark),
            < 70 => name + mark,
            _ => mark + name,
        };
    }

    internal static string AddNumberSuffix(string name, SeededRandom random) => random.Draw(100) switch
    {
        < 40 => name + random.Pick(plainSuffixNumbers),
        < 50 => name + random.Pick(slangSuffixNumbers),
        < 80 => name + random.Pick(yearSuffixNumbers).ToString("00", CultureInfo.InvariantCulture),
        _ => name + random.Draw(1, 100),
    };

    /// <summary>Draws for each letter, and Chinese characters are letters, though they have no case.</summary>
    internal static string RandomizeCase(string name, SeededRandom random)
    {
        char[] units = name.ToCharArray();
        for (int i = 0; i < units.Length; i++)
        {
            char unit = units[i];
            if (char.IsLetter(unit) && random.Draw(100) < 30)
            {
                units[i] = char.IsUpper(unit) ? char.ToLowerInvariant(unit) : char.ToUpperInvariant(unit);
            }
        }

        return new string(units);
    }

    /// <summary>The length without decoration marks and blanks.</summary>
    internal static int GetActualLength(string name) => name.Count(unit => !IsDecoration(unit));

    private static bool IsDecoration(char unit) => decorationChars.Contains(unit) || char.IsWhiteSpace(unit);

    private static bool ContainsEnglish(string name) => name.Any(char.IsAsciiLetter);

    private static string GetRandomRealName(SeededRandom random) => random.Pick(fallbackNames);
}
