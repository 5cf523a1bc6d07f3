namespace zorv.utils;

/// <summary>Hands out rising numbers, beginning after the given one.</summary>
public class IDGenerate(long idgen)
{
    private long idgen = idgen;

    public IDGenerate()
        : this(1)
    {
    }

    public long Next() => Interlocked.Increment(ref idgen);
}
