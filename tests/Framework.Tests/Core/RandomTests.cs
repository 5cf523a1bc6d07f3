/*
 * Pins down the repeatable generator and the choices built on it: ranges, weighted indexes and a
 * selection that corrects itself. Many tests read Seed before and after a call, because an
 * unchanged seed proves that no number was drawn. Draw and Fixed supply a series of numbers and a
 * generator with a constant answer. Tests on unseeded values check ranges only.
 */
using zorv.exception;
using zorv.utils;

namespace Framework.Tests.Core;

public class RandomTests
{
    [Fact]
    public void ASeedGivesTheSameSequenceEverywhere()
    {
        var random = new DefaultFixRandom(1);
        // The number is the new seed without its lower 16 bits: 2745024 / 65536 gives 41.
        Assert.Equal(41, random.Next());
        Assert.Equal(2745024, random.Seed);
        Assert.Equal([18467, 6334, 26500, 19169], Draw(random, 4));
        random.SetSeed(0);
        Assert.Equal([38, 7719, 21238], Draw(random, 3));
        // The first draw is 41, so Next(10) gives 41 % 10 = 1 and Next(5, 15) gives 5 + 1 = 6.
        Assert.Equal((1, 6), (new DefaultFixRandom(1).Next(10), new DefaultFixRandom(1).Next(5, 15)));
    }

    [Fact]
    public void ARefusedDrawLeavesTheState()
    {
        var random = new DefaultFixRandom(7);
        Assert.Equal("logic error", Assert.Throws<ArgsException>(() => random.Next(0)).Message);
        Assert.Throws<ArgsException>(() => random.Next(3, 3));
        Assert.Throws<ArgsException>(() => RandomUtil.SelectRandomIdx(random, [0, 0]));
        Assert.Equal(5, RandomUtil.GetRandomRangeValue(random, [5]));
        Assert.Equal(7, RandomUtil.GetRandomRangeValue(random, [7, 7]));
        Assert.Equal(0, RandomUtil.GetRandomRangeValue(random, []));
        Assert.Null(RandomUtil.SelectRandomItem(random, Array.Empty<string>()));
        // None of the calls above may draw, whether they throw or have just one possible answer.
        // Next(1) also has one answer, but does advance the seed.
        Assert.Equal(7, random.Seed);
        Assert.Equal(0, random.Next(1));
        Assert.NotEqual(7, random.Seed);
    }

    [Fact]
    public void WeightsDecideHowOftenAnIndexIsDrawn()
    {
        var random = new DefaultFixRandom(3);
        int[] counts = new int[3];
        for (int i = 0; i < 30_000; i++)
        {
            counts[RandomUtil.SelectRandomIdx(random, [1, 0, 2])]++;
        }

        // Weight 1 of 3 should receive about 10,000 of the 30,000 draws, and weight 0 none.
        Assert.InRange(counts[0], 9_000, 11_000);
        Assert.Equal(0, counts[1]);
        // With a System.Random, weights of zero give index 0; with a DefaultFixRandom they throw.
        Assert.Equal(0, RandomUtil.SelectRandomIdx(new Random(1), [0, 0]));
        Assert.Equal(1, RandomUtil.SelectRandomIdx(new Random(1), [0, 5]));
        Assert.Equal(1, RandomValue.SelectRandomIdx(5, [0, 5]));
        Assert.Equal(0, RandomValue.SelectRandomIdx(5, []));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(99)]
    public void ASelectionWithoutBiasServesAllAlike(int seed)
    {
        var select = new RandomPowerSelect(new DefaultFixRandom(seed), [1, 1, 1, 1, 1], 0);
        int[] counts = new int[5];
        for (int i = 0; i < 50; i++)
        {
            // With a tolerance of 0, whatever is below its share is served next. Five calls
            // therefore serve each index once, and 50 calls give 10 each for any seed.
            counts[select.Next(true)]++;
        }

        Assert.Equal([10, 10, 10, 10, 10], counts);
    }

    [Fact]
    public void ASelectionForcesOnlyWhatHasFallenTooFarBehind()
    {
        // The threshold of 0.2 lies a little below 0.8, as the number is a single-precision one.
        var random = new DefaultFixRandom(1);
        var select = new RandomPowerSelect(random, [4, 1], 0.2f);
        double[] history = new double[2];
        for (int i = 0; i < 2000; i++)
        {
            double total = history.Sum();
            // A ratio is the share received over the share due. After one draw of index 0 they are
            // 1.25 and 0, so index 1 is forced; at two to one, index 0 stands at 0.83 and the draw
            // is free. In the first round 0 / 0 gives NaN, which compares as false, so nothing is
            // forced.
            double[] ratios = [history[0] / total / 0.8, history[1] / total / 0.2];
            int behind = ratios[1] < ratios[0] ? 1 : 0;
            bool forced = ratios[behind] < 1.0 - 0.2f;
            int seed = random.Seed;
            int idx = select.Next(true);
            // A forced choice takes no number from the generator, so the seed tells the two cases
            // apart.
            Assert.Equal(forced, seed == random.Seed);
            if (forced)
            {
                Assert.Equal(behind, idx);
            }

            history[idx]++;
        }

        Assert.Equal(-1, new RandomPowerSelect(new Fixed(-1), [0, 0], 0).Next(true));
    }

    [Fact]
    public void ValuesAreMadeForEachPrimitiveType()
    {
        Assert.InRange(RandomValue.NextValue<int>(), 0, int.MaxValue);
        Assert.InRange(RandomValue.NextValue<double>(), 0, 1);
        Assert.InRange(int.Parse(RandomValue.NextMapKey<string>()), 0, 127);
        Assert.InRange(RandomValue.NextMapKey<long>(), 0, 127);
        // Equal bounds are allowed here, while DefaultFixRandom.Next(3, 3) throws.
        Assert.Equal(3, RandomValue.NextInt(3, 3));
        Assert.Equal(2, Enumerable.Range(0, 200).Select(_ => RandomValue.NextValue<bool>()).Distinct().Count());
        Assert.Throws<KeyNotFoundException>(() => RandomValue.NextMapKey<bool>());
        Assert.Throws<KeyNotFoundException>(() => RandomValue.NextValue<char>());
        // A chance of 0 or less never hits, and one of 100 or more always does.
        Assert.Equal([false, false, true, true],
            new[] { -5, 0, 100, 150 }.Select(nerithbase.zorv.utils.ProbUtils.IsHit));
        Assert.InRange(Enumerable.Range(0, 10_000).Count(_ => nerithbase.zorv.utils.ProbUtils.IsHit(30)), 2_500, 3_500);
    }

    /// <summary>
    /// Numbers are drawn only while the result is enumerated, so enumerating it twice would advance
    /// the seed twice.
    /// </summary>
    private static IEnumerable<int> Draw(DefaultFixRandom random, int count) =>
        Enumerable.Range(0, count).Select(_ => random.Next());

    private sealed class Fixed(int value) : IRandom
    {
        public int Seed => 0;

        public int Next() => value;

        public int Next(int max) => value;

        public int Next(int min, int max) => value;
    }
}
