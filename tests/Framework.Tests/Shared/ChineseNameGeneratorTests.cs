/*
 * Checks the name generator through its public entry points: fixed seeds give fixed names,
 * unseeded calls vary, and cutting respects whole characters. Club names are run on a
 * ScriptedRandom, which lists the expected draws as bound=value.
 */
using static zorv.utils.ChineseNameGenerator;

namespace Framework.Tests.Shared;

public class ChineseNameGeneratorTests
{
    [Theory]
    [InlineData(NameType.NT_Tradition, 0, "禹沐哲")]
    [InlineData(NameType.NT_Interest, 0, "心情的码头")]
    [InlineData(NameType.NT_Quildor, 0, "水晶宫与松饼")]
    [InlineData(NameType.NT_ClubName, 0, "紫霄墨")]
    [InlineData(NameType.NT_SimilarRealPlayer, 0, "孤舟蓑笠")]
    [InlineData(NameType.NT_SimilarRealPlayer, 1, "Irene8")]
    public void ASeedKeepsItsName(NameType type, int sex, string expected)
    {
        Assert.Equal(expected, GenerateRandomNameBySeed(3, 8, type, sex));
        // The sign of a seed makes no difference.
        Assert.Equal(expected, GenerateRandomNameBySeed(-3, 8, type, sex));
    }

    [Fact]
    public void WithoutASeedNamesDiffer()
    {
        foreach (NameType type in Enum.GetValues<NameType>())
        {
            // Fails only if all fifty names of a kind are the same.
            Assert.NotEqual(1, Enumerable.Range(0, 50).Select(_ => GenerateRandomName(8, type)).Distinct().Count());
        }
    }

    [Fact]
    public void AnUnknownKindGivesATraditionalName() =>
        Assert.Equal(GenerateRandomNameBySeed(7, 8, NameType.NT_Tradition), GenerateRandomNameBySeed(7, 8, (NameType)7));

    /// <summary>
    /// The first draw plus two is the target length: 4=0 asks for two characters, so 战 is kept, 荣耀
    /// would make three and is dropped, and 龙 completes it. The ending 战队 is dropped after four
    /// characters but kept after three, so five is still allowed.
    /// </summary>
    [Theory]
    // The target, then words until it is met; too long a word is dropped.
    [InlineData("4=0 227=0 227=10 227=1 10=3", "战龙")]
    [InlineData("4=3 227=10 227=32 10=0", "荣耀战无双")]
    [InlineData("4=2 227=10 227=11 10=2 45=0", "荣耀霸业阁")]
    [InlineData("4=2 227=10 227=11 10=2 45=33", "荣耀霸业")]
    [InlineData("4=1 227=32 10=2 45=33", "战无双战队")]
    public void ClubNames(string draws, string expected)
    {
        var random = new ScriptedRandom(draws);
        Assert.Equal(expected, GenerateClubName(random));
        random.AssertAllDrawn();
    }

    /// <summary>
    /// Length counts what a reader sees as one character: a letter with its combining accent is
    /// one, and so is 𠮷, which takes two UTF-16 units.
    /// </summary>
    [Theory]
    [InlineData("棉花糖", 3, "棉花糖")]
    [InlineData("棉花糖丶", 3, "棉花糖")]
    [InlineData("棉花糖", 0, "")]
    [InlineData("e\u0301a\u0308o", 2, "e\u0301a\u0308")]
    [InlineData("e\u0301a", 2, "e\u0301a")]
    [InlineData("𠮷野家", 2, "𠮷野")]
    public void LongNamesAreCutBetweenCharacters(string name, int maxLen, string expected) =>
        Assert.Equal(expected, Cut(name, maxLen));

    [Fact]
    public void ANegativeLengthIsAnError() =>
        Assert.Throws<ArgumentOutOfRangeException>(() => GenerateRandomName(-1));
}
