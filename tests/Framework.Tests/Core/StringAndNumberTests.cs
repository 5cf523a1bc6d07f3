/*
 * Covers small helpers for numbers and texts and the table that assigns slots to nodes. Expected
 * values are mostly worked out by hand; where input is random, the tests check distinctness or a
 * range.
 */
using zorv.exception;
using zorv.utils;

namespace Framework.Tests.Core;

public class StringAndNumberTests
{
    [Fact]
    public void AbsoluteValuesNeverOverflow()
    {
        // The magnitude of the smallest value is one more than the type can hold, so the largest
        // value is returned.
        Assert.Equal((5, int.MaxValue), (NumUtil.ToAbs(-5), NumUtil.ToAbs(int.MinValue)));
        Assert.Equal((5, long.MaxValue), (NumUtil.ToAbs(-5L), NumUtil.ToAbs(long.MinValue)));
    }

    [Fact]
    public void AnIdIsPackedOneCharacterAByte()
    {
        // The first character is the highest byte: 77, 48, 57 and 56 give 77 * 2^24 + 48 * 2^16 +
        // 57 * 2^8 + 56.
        Assert.Equal(1295006008, StringUtil.IDStr2Int("M098"));
        Assert.Equal("ABCDEFGH", StringUtil.IDInt2Str(StringUtil.IDStr2Int("ABCDEFGH")));
        Assert.Equal(6382179, StringUtil.IDStr2Int("abc"));
        // Three characters can be packed but not unpacked: the result is an empty text.
        Assert.Equal("", StringUtil.IDInt2Str(6382179));
        // Nine characters do not fit into the eight bytes of a long.
        Assert.Equal("logic error", Assert.Throws<ArgsException>(() => StringUtil.IDStr2Int("123456789")).Message);
    }

    [Fact]
    public void TextsAreJoined()
    {
        Assert.Equal("1,2,3", StringUtil.Join(",", 1, 2, 3));
        Assert.Equal("", StringUtil.Join(","));
        Assert.Equal("a1True", StringUtil.Connect("a", null, 1, true));
        Assert.Equal(new string('x', 70000), StringUtil.Connect(new string('x', 70000)));
        Assert.Equal("b", StringUtil.Connect("b"));
    }

    [Fact]
    public void RandomTextsMadeAtOnceDiffer()
    {
        var texts = Enumerable.Range(0, 1000).Select(_ => StringUtil.RandomString("0123456789abcdef", 16)).ToList();
        // 16 characters out of 16 give 2^64 texts, so a repeat would point to generators that
        // started from the same seed.
        Assert.Equal(1000, texts.Distinct().Count());
        Assert.Equal("0123456789abcdef", string.Concat(texts.SelectMany(text => text).Distinct().Order()));
    }

    /// <summary>
    /// With 8 slots, node 3 sits at 3 and node 10 at 10 % 8 = 2. Slots 4 to 7 belong to 3, and
    /// slots 0 and 1 wrap round to it as well. In the second row 11 also falls on 3 and takes that
    /// place.
    /// </summary>
    [Theory]
    [InlineData(new[] { 3, 10 }, new[] { 3, 3, 10, 3, 3, 3, 3, 3 })]
    [InlineData(new[] { 10, 3, 11 }, new[] { 11, 11, 10, 11, 11, 11, 11, 11 })]
    [InlineData(new[] { 0 }, new[] { 0, 0, 0, 0, 0, 0, 0, 0 })]
    public void ASlotBelongsToTheNodeBeforeIt(int[] nodes, int[] slots)
    {
        var table = new ConsistentHashing<int>(nodes, 8);
        Assert.Equal(slots, Enumerable.Range(0, 8).Select(table.GetSlot));
        // The hash int.MinValue counts as int.MaxValue, and 2147483647 % 8 is 7.
        Assert.Equal(slots[7], table.GetSlot(int.MinValue));
    }

    [Fact]
    public void AChangedNodeMovesFewSlots()
    {
        var random = new Random(5);
        int[] nodes = Enumerable.Range(0, 300).Select(_ => random.Next()).ToArray();
        var table = new ConsistentHashing<int>(nodes, 16384);
        Assert.Equal(1, table.Similarity(new ConsistentHashing<int>(nodes, 16384)));
        nodes[7] = random.Next();
        // A node holds about 55 of the 16384 slots, so moving one changes around one percent or
        // less. The first table must not follow the change to the array.
        Assert.InRange(table.Similarity(new ConsistentHashing<int>(nodes, 16384)), 0.95f, 0.9999f);
        // Tables with different slot counts have a similarity of 0.
        Assert.Equal(0, table.Similarity(new ConsistentHashing<int>(nodes, 8)));
        Assert.Throws<ArgsException>(() => new ConsistentHashing<int>([], 8));
    }
}
