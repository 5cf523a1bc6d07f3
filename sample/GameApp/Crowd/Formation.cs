namespace GameApp;

/// <summary>Where a number of walkers stand: in rows from the horizon to the road, which go left and right by turns.</summary>
internal static class Formation
{
    private const float Horizon = 2.62f;
    private const float Front = 0.3f;

    /// <summary>From the back to the front, in which order soft edges blend best.</summary>
    public static IEnumerable<Post> Of(int count)
    {
        // The more there are, the farther the meadow reaches: those in front can always be made out.
        (int rows, float far, float near) = count switch
        {
            <= 100 => (7, 0.15f, 0.3f),
            <= 1000 => (15, 0.055f, 0.21f),
            _ => (50, 0.016f, 0.17f),
        };
        float[] scales = [.. Enumerable.Range(0, rows).Select(row => far * MathF.Pow(near / far, row / (rows - 1f)))];

        // The same every time, so that pictures of the scene can be compared.
        var random = new Random(count);
        foreach ((int row, float scale) in scales.Index())
        {
            // Distant rows are drawn smaller, so they hold more walkers.
            int members = (int)MathF.Round(count / scale / scales.Skip(row).Sum(nearer => 1 / nearer));
            count -= members;
            float ground = float.Lerp(Horizon, Front, (scale - far) / (near - far));
            float start = random.NextSingle();
            for (int member = 0; member < members; member++)
            {
                float along = start + ((member + (random.NextSingle() * 0.4f)) / members);
                yield return new Post(along, ground - (random.NextSingle() * scale * 0.3f), scale, row % 2 == 0, random.NextSingle() * 2);
            }
        }
    }
}
