/*
 * Checks the finishing touches on a generated name by scripting each random draw as bound=value
 * and comparing the result. The touches come in a fixed order: growth of one- and two-character
 * names, then a mark, a number and odd capitals. AssertAllDrawn also fails a row whose name is
 * right but whose script was not used up.
 */
using zorv.utils;

namespace Framework.Tests.Shared;

public class NamePostProcessTests
{
    /// <summary>
    /// A longer name takes three rolls of 100 when nothing happens: a mark needs less than 5, a
    /// number less than 1, capitals less than 3. In 甜Amy1 the four letters roll 0, 29, 29 and 30,
    /// and a roll below 30 flips the case, so A and m change and y stays. The digit does not roll,
    /// and a name without Latin letters stops after the third roll.
    /// </summary>
    [Theory]
    [InlineData("", "69=0", "嘻嘻")]
    [InlineData(null, "69=0", "嘻嘻")]
    [InlineData("丶★ ", "100 100 100 69=0", "嘻嘻")]
    [InlineData("棉花糖", "100=5 100=1 100=3", "棉花糖")]
    // Short names grow.
    [InlineData("猫", "100=29 10=0 100 100 100", "小猫")]
    [InlineData(" 猫 ", "100=54 10=5 100 100 100", "猫呀")]
    [InlineData("猫", "100=74 100 100 100", "猫猫")]
    [InlineData("猫", "100=75 10=6 10=2 100 100 100", "我是猫宝")]
    [InlineData("团子", "100=40 100 100 100", "团子")]
    [InlineData("团子", "100=39 100=34 10=8 100 100 100", "超团子")]
    [InlineData("团子", "100=39 100=64 7=2 100 100 100", "团子ya")]
    [InlineData("团子", "100=39 100=79 8=7 100 100 100", "团子崽")]
    [InlineData("团子", "100=39 100=80 100 100 100", "团子")]
    // A mark, rarely, and never at an end when it is inserted.
    [InlineData("棉花糖", "100=4 100=30 100 100", "棉花糖")]
    [InlineData("棉花糖", "100=4 100=29 1=0 100=39 2=0 100 100", "棉丶花糖")]
    [InlineData("棉花糖", "100=4 100=29 1=0 100=39 2=1 100 100", "棉花丶糖")]
    [InlineData("棉花糖", "100=4 100=29 1=0 100=69 100 100", "棉花糖丶")]
    [InlineData("棉花糖", "100=4 100=29 1=0 100=70 100 100", "丶棉花糖")]
    // A number.
    [InlineData("棉花糖", "100 100=0 100=39 19=7 100", "棉花糖0")]
    [InlineData("棉花糖", "100 100=0 100=49 10=8 100", "棉花糖007")]
    [InlineData("棉花糖", "100 100=0 100=79 16=10 100", "棉花糖00")]
    [InlineData("棉花糖", "100 100=0 100=80 99=98 100", "棉花糖99")]
    // Odd capitals: every letter draws, Chinese ones too.
    [InlineData("甜Amy1", "100 100 100=2 100=0 100=29 100=29 100=30", "甜aMy1")]
    [InlineData("棉花糖", "100 100 100=2", "棉花糖")]
    public void FinishingTouches(string? name, string draws, string expected)
    {
        var random = new ScriptedRandom(draws);
        Assert.Equal(expected, ChineseNameGenerator.PostProcessName(name, random));
        random.AssertAllDrawn();
    }

    [Fact]
    public void AMarkIsNeverPutIntoASingleCharacter()
    {
        // The third draw asks for insertion, but one character has no gap inside it, so the mark
        // goes to the end.
        var random = new ScriptedRandom("100=0 1=0 100=0");
        Assert.Equal("猫丶", ChineseNameGenerator.AddDecoration("猫", random));
        random.AssertAllDrawn();
    }
}
