namespace zorv.utils;

/// <summary>A reproducible random source.</summary>
public interface IRandom
{
    /// <summary>The current state: a source seeded with it goes on from here.</summary>
    int Seed { get; }

    int Next();

    /// <summary>A number from 0 to below <paramref name="max"/>.</summary>
    int Next(int max);

    /// <summary>A number from <paramref name="min"/> to below <paramref name="max"/>.</summary>
    int Next(int min, int max);
}
