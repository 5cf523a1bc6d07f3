namespace zorv.concurrent;

public class AtomicInteger(int value)
{
    private int value = value;

    public AtomicInteger()
        : this(0)
    {
    }

    /// <summary>A plain read, without a barrier.</summary>
    public static implicit operator int(AtomicInteger atomic) => atomic.value;

    /// <summary>Counts up the object itself.</summary>
    public static AtomicInteger operator ++(AtomicInteger atomic)
    {
        atomic.IncrementAndGet();
        return atomic;
    }

    /// <summary>Counts down the object itself.</summary>
    public static AtomicInteger operator --(AtomicInteger atomic)
    {
        atomic.DecrementAndGet();
        return atomic;
    }

    /// <summary>A new object with the sum.</summary>
    public static AtomicInteger operator +(AtomicInteger atomic, int val) => new(atomic.value + val);

    public int Get() => Interlocked.Add(ref value, 0);

    /// <summary>Returns the previous value.</summary>
    public int Set(int val) => Interlocked.Exchange(ref value, val);

    /// <summary>Returns the value found, whether or not it was replaced.</summary>
    public int CompareExchange(int value, int comparand) =>
        Interlocked.CompareExchange(ref this.value, value, comparand);

    public int AddAndGet(int delta) => Interlocked.Add(ref value, delta);

    public int IncrementAndGet() => Interlocked.Increment(ref value);

    public int DecrementAndGet() => Interlocked.Decrement(ref value);
}
