namespace nerithbase.zorv.utils;

public static class ProbUtils
{
    /// <summary>True in <paramref name="probability"/> percent of the calls.</summary>
    public static bool IsHit(int probability) =>
        probability > 99 || (probability >= 1 && Random.Shared.Next(1, 101) <= probability);
}
