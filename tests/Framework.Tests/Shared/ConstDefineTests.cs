/*
 * Checks shared constants and the readers of a player's attributes, which are stored as text in a
 * map keyed by the names of ExtKey members. TryParseAttribExtValue turns one entry into the type
 * of its out argument and answers false when the entry is missing or does not fit.
 * TryParseRoleSexAndEquipsFromAttribExt reads two entries together and succeeds only with both.
 * The last test draws guild emblems until all combinations should have come up.
 */
using zorv.utils;
using static zorv.utils.ConstDefine;
using static zorv.utils.ConstDefine.BaseAttribDefine;

namespace Framework.Tests.Shared;

public class ConstDefineTests
{
    [Fact]
    public void IdsArePacked()
    {
        Assert.Equal([1295006008, 1295006009], [AIMapDefine.NewPlayerAIMap1, AIMapDefine.NewPlayerAIMap2]);
        // The list begins with 0, so the first real id is at index 1.
        Assert.Equal([0, 1094792240, 1094792241, 1094792242, 1094792243], BossDefine.HeroCardID);
    }

    [Fact]
    public void AttributesAreStoredByTheNamesOfTheirKeys()
    {
        Assert.Equal("Sex", GetExtKeyName(ExtKey.Sex));
        // 34 still has a name and 35 has none; the answer is then null and not the digits, which
        // ToString on an enumeration would give.
        Assert.Equal("DisableWatch", GetExtKeyName((ExtKey)34));
        Assert.Null(GetExtKeyName((ExtKey)35));
    }

    [Fact]
    public void AttributeValuesAreReadByType()
    {
        var ext = new Dictionary<string, string> { ["Cup"] = "120", ["Power"] = "1.5", ["Title"] = "", ["KillNum"] = "99999999999" };
        Assert.True(TryParseAttribExtValue(ext, ExtKey.Cup, out int cup));
        Assert.Equal(120, cup);
        Assert.True(TryParseAttribExtValue(ext, ExtKey.Power, out double power));
        Assert.Equal(1.5, power);
        // An empty text is a valid string but not a valid number, as the int read of the same
        // entry shows.
        Assert.True(TryParseAttribExtValue(ext, ExtKey.Title, out string? title));
        Assert.Equal("", title);

        // What another player's client stored must not break this one.
        Assert.False(TryParseAttribExtValue(ext, ExtKey.Title, out int _));
        // Eleven digits exceed the range of int, which must give false and not an overflow error.
        Assert.False(TryParseAttribExtValue(ext, ExtKey.KillNum, out int _));
        Assert.False(TryParseAttribExtValue(ext, ExtKey.MaxCup, out int _));
        // A key without a name cannot be looked up, and a null map counts as one without entries.
        Assert.False(TryParseAttribExtValue(ext, (ExtKey)35, out int _));
        Assert.False(TryParseAttribExtValue(null, ExtKey.Cup, out int _));
    }

    /// <summary>
    /// Null in the second or third column means that the text must be refused for that type. "2"
    /// reads both as a number and as the level with that value, while "High" reads only as a level.
    /// </summary>
    [Theory]
    [InlineData("2", 2, GiftPushPriceLevel.High)]
    [InlineData("High", null, GiftPushPriceLevel.High)]
    [InlineData("x", null, null)]
    [InlineData("", null, null)]
    [InlineData("99999999999", null, null)]
    public void EnumerationsAndNullableTypesAreReadToo(string text, int? number, GiftPushPriceLevel? level)
    {
        IDictionary<string, string> ext = new Dictionary<string, string> { ["Cup"] = text };
        Assert.Equal((number != null, number), (TryParseAttribExtValue(ext, ExtKey.Cup, out int? read), read));
        Assert.Equal((level != null, level), (TryParseAttribExtValue(ext, ExtKey.Cup, out GiftPushPriceLevel? maybe), maybe));
        // A plain enumeration cannot be null, so a refused text leaves its default.
        Assert.Equal((level != null, level ?? default), (TryParseAttribExtValue(ext, ExtKey.Cup, out GiftPushPriceLevel plain), plain));
    }

    /// <summary>
    /// In "101|x||102" the pieces that are not numbers are skipped, leaving 101 and 102. Empty
    /// equipment is valid and gives an empty list, but a missing entry fails, though the sex
    /// already read is kept. A missing, negative or unreadable sex gives -1.
    /// </summary>
    [Theory]
    [InlineData("1", "101|x||102", true, 1, new long[] { 101, 102 })]
    [InlineData("0", "", true, 0, new long[0])]
    [InlineData("1", null, false, 1, null)]
    [InlineData("-1", "101", false, -1, null)]
    [InlineData("x", "101", false, -1, null)]
    [InlineData(null, "101", false, -1, null)]
    public void LooksNeedBothSexAndEquipment(
        string? sex, string? equips, bool expected, int expectedSex, long[]? expectedEquips)
    {
        var ext = new Dictionary<string, string>();
        if (sex != null)
        {
            ext["Sex"] = sex;
        }

        if (equips != null)
        {
            ext["RoleComponents"] = equips;
        }

        Assert.Equal(expected, TryParseRoleSexAndEquipsFromAttribExt(ext, out int outSex, out List<long>? outEquips));
        Assert.Equal(expectedSex, outSex);
        Assert.Equal(expectedEquips, outEquips);
        // The overload that returns text hands out the stored equipment even when the sex is
        // refused, where the list overload gives null.
        Assert.Equal(expected, TryParseRoleSexAndEquipsFromAttribExt(ext, out outSex, out string? text));
        Assert.Equal((expectedSex, equips), (outSex, text));
    }

    /// <summary>
    /// Unlike TryParseAttribExtValue, which takes a null map for an empty one, this reader raises
    /// an error.
    /// </summary>
    [Fact]
    public void LooksOfNoMapAreAnError()
    {
        ArgumentNullException error = Assert.Throws<ArgumentNullException>(
            () => TryParseRoleSexAndEquipsFromAttribExt(null!, out _, out string? _));
        Assert.Equal("ext is null", error.ParamName);
    }

    [Fact]
    public void GuildEmblemsUseEveryPicture()
    {
        // Enough draws to meet each pair of icon and flag; a set has no order, so both sides are
        // sorted before they are compared.
        var emblems = Enumerable.Range(0, 2000).Select(_ => GuildFlagResource.GetRandGuildFlagIcon()).ToHashSet();
        IEnumerable<string> all = GuildFlagResource.s_IconsGroup
            .SelectMany(icon => GuildFlagResource.s_FlagsGroup, (icon, flag) => $"{icon}|{flag}");
        Assert.Equal(all.Order(), emblems.Order());
    }
}
