namespace Engine.Graphics.Astc;

/// <summary>Which partition a texel belongs to: each has a sawtooth over the block, made from the seed, and the highest wins.</summary>
internal static class PartitionPattern
{
    public static int At(int x, int y, int partitions, int seed)
    {
        if (partitions == 1)
        {
            return 0;
        }

        uint random = Hash((uint)(seed + ((partitions - 1) * 1024)));
        int bySeed = (seed & 2) != 0 ? 4 : 5;
        int byCount = partitions == 3 ? 6 : 5;
        (int shiftX, int shiftY) = (seed & 1) != 0 ? (bySeed, byCount) : (byCount, bySeed);
        (int winner, int highest) = (0, -1);
        for (int i = 0; i < partitions; i++)
        {
            int slopeX = (int)(random >> (8 * i)) & 15;
            int slopeY = (int)(random >> ((8 * i) + 4)) & 15;

            // Blocks as small as these count their coordinates double.
            int rise = 2 * ((((slopeX * slopeX) >> shiftX) * x) + (((slopeY * slopeY) >> shiftY) * y));
            int height = (rise + (int)(random >> (14 - (4 * i)))) & 63;
            if (height > highest)
            {
                (winner, highest) = (i, height);
            }
        }

        return winner;
    }

    private static uint Hash(uint value)
    {
        value ^= value >> 15;
        value *= 0xEEDE0891;
        value ^= value >> 5;
        value += value << 16;
        value ^= value >> 7;
        value ^= value >> 3;
        value ^= value << 6;
        return value ^ (value >> 17);
    }
}
