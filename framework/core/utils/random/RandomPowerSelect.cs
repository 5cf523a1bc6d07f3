namespace zorv.utils;

/// <summary>Draws indexes by weight and can force the one that has fallen behind its share.</summary>
public class RandomPowerSelect
{
    private readonly IRandom rand;
    private readonly double maxBias;
    private readonly int totalPower;
    private readonly int[] rawPowers;
    private readonly double[] normalPowers;
    private readonly double[] historyPowers;
    private readonly double[] historyNormalPowers;
    private readonly double[] curBias;

    /// <param name="rand">The source of draws.</param>
    /// <param name="powers">The weight of each index.</param>
    /// <param name="maxBias">How far an index may fall behind: 0.2 forces it below 80 % of its share.</param>
    public RandomPowerSelect(IRandom rand, int[] powers, float maxBias)
    {
        this.rand = rand;
        this.maxBias = 1.0 - maxBias;
        rawPowers = powers;
        totalPower = RandomUtil.Sum(powers);
        normalPowers = Array.ConvertAll(powers, power => (double)power / totalPower);
        historyPowers = new double[powers.Length];
        historyNormalPowers = new double[powers.Length];
        curBias = new double[powers.Length];
    }

    public int Next(bool enableBiasLimit)
    {
        if (totalPower == 0)
        {
            return rand.Next(rawPowers.Length);
        }

        int idx = FindMostBehind(out double bias);
        if (!enableBiasLimit || idx < 0 || !(bias < maxBias))
        {
            idx = RandomUtil.SelectRandomIdx(rand, rawPowers);
        }

        historyPowers[idx]++;
        return idx;
    }

    private int FindMostBehind(out double lowest)
    {
        double total = historyPowers.Sum();
        int best = -1;
        lowest = double.MaxValue;
        for (int i = 0; i < rawPowers.Length; i++)
        {
            // Not a number while there is no history: that never compares as lower.
            historyNormalPowers[i] = historyPowers[i] / total;
            curBias[i] = historyNormalPowers[i] / normalPowers[i];
            if (curBias[i] < lowest)
            {
                best = i;
                lowest = curBias[i];
            }
        }

        return best;
    }
}
