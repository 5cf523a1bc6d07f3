namespace zorv.utils;

/// <summary>Gives the same sequence for the same seed on every machine. Draws never exceed 32767.</summary>
public class DefaultFixRandom(int seed) : IRandom
{
    public int Seed { get; private set; } = seed;

    public void SetSeed(int seed) => Seed = seed;

    public int Next()
    {
        Seed = unchecked(Seed * 214013 + 2531011);
        return Seed >> 16 & 0x7FFF;
    }

    public int Next(int max)
    {
        Args.Verify(max > 0);
        return Next() % max;
    }

    public int Next(int min, int max)
    {
        Args.Verify(max > min);
        return min + Next() % unchecked(max - min);
    }
}
