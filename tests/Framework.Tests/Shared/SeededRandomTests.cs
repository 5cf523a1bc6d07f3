/*
 * Holds SeededRandom to fixed sequences and to those of System.Random with the same seed.
 */
using zorv.utils;

namespace Framework.Tests.Shared;

public class SeededRandomTests
{
    [Theory]
    [InlineData(1, new[] { 24, 11, 46, 77, 65 })]
    [InlineData(42, new[] { 66, 14, 12, 52, 16 })]
    public void KnownSequences(int seed, int[] expected)
    {
        var random = new SeededRandom(seed);
        Assert.Equal(expected, expected.Select(_ => random.Draw(100)));
    }

    [Fact]
    public void DrawsLikeTheRuntimeWithASeed()
    {
        int[] seeds = [0, 1, -1, 161803397, 161803398, 161803399, -161803399, 1 << 30, int.MaxValue, int.MinValue];
        // The product passes int.MaxValue from i = 250 on and wraps, so negative seeds are tried
        // too.
        foreach (int seed in seeds.Concat(Enumerable.Range(0, 500).Select(i => i * 8589934 + i)))
        {
            var ours = new SeededRandom(seed);
            var theirs = new Random(seed);
            for (int count = 1; count < 150; count++)
            {
                Assert.Equal(theirs.Next(count), ours.Draw(count));
                // This range is int.MaxValue wide whatever the count is.
                Assert.Equal(theirs.Next(-count, int.MaxValue - count), ours.Draw(-count, int.MaxValue - count));
            }
        }
    }
}
