namespace zorv.utils;

/// <summary>
/// Knuth's subtractive generator. A seed must give the same name on every device and in every release, which the
/// runtime doesn't promise for its own <see cref="Random"/>. Not safe for several threads.
/// </summary>
internal class SeededRandom
{
    private const int Modulus = int.MaxValue;

    private readonly int[] state = new int[56];
    private int inext;
    private int inextp = 21;

    public SeededRandom(int seed)
    {
        // Large seeds overflow here; the wrapped values belong to the sequence.
        unchecked
        {
            int mj = 161803398 - NumUtil.ToAbs(seed);
            int mk = 1;
            state[55] = mj;
            for (int i = 1; i < 55; i++)
            {
                int ii = 21 * i % 55;
                state[ii] = mk;
                mk = mj - mk;
                if (mk < 0)
                {
                    mk += Modulus;
                }

                mj = state[ii];
            }

            for (int pass = 0; pass < 4; pass++)
            {
                for (int i = 1; i < 56; i++)
                {
                    state[i] -= state[1 + (i + 30) % 55];
                    if (state[i] < 0)
                    {
                        state[i] += Modulus;
                    }
                }
            }
        }
    }

    /// <summary>The next integer from 0 up to, but without, <paramref name="count"/>.</summary>
    public virtual int Draw(int count) => (int)(NextState() * (1.0 / Modulus) * count);

    /// <summary>The next integer from <paramref name="min"/> up to, but without, <paramref name="end"/>.</summary>
    public int Draw(int min, int end) => min + Draw(end - min);

    public T Pick<T>(T[] table) => table[Draw(table.Length)];

    private int NextState()
    {
        inext = inext % 55 + 1;
        inextp = inextp % 55 + 1;
        int next = unchecked(state[inext] - state[inextp]);
        if (next == Modulus)
        {
            next--;
        }

        if (next < 0)
        {
            next += Modulus;
        }

        return state[inext] = next;
    }
}
