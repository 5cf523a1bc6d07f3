namespace zorv.concurrent;

public class AtomicLong(long value)
{
    private long value = value;

    public AtomicLong()
        : this(0)
    {
    }

    /// <summary>A plain read, without a barrier.</summary>
    public static implicit operator long(AtomicLong atomic) => atomic.value;

    /// <summary>Counts up the object itself.</summary>
    public static AtomicLong operator ++(AtomicLong atomic)
    {
        atomic.IncrementAndGet();
        return atomic;
    }

    /// <summary>Counts down the object itself.</summary>
    public static AtomicLong operator --(AtomicLong atomic)
    {
        atomic.DecrementAndGet();
        return atomic;
    }

    public long Get() => Interlocked.Read(ref value);

    /// <summary>Returns the previous value.</summary>
    public long Set(long val) => Interlocked.Exchange(ref value, val);

    /// <summary>Returns the value found, whether or not it was replaced.</summary>
    public long CompareExchange(long value, long comparand) =>
        Interlocked.CompareExchange(ref this.value, value, comparand);

    public long AddAndGet(long delta) => Interlocked.Add(ref value, delta);

    public long IncrementAndGet() => Interlocked.Increment(ref value);

    public long DecrementAndGet() => Interlocked.Decrement(ref value);
}
