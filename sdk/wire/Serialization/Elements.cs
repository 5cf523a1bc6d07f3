using System.Runtime.CompilerServices;

namespace Tavu.ProtocolBuffers;

/// <summary>
/// Collects the elements of a repeated field. Where the reader can look ahead, the array is made once and in its final size.
/// </summary>
internal struct Elements<T>
{
    private const int SmallestGuess = 4;

    private T[]? items;
    private int count;

    /// <summary>Makes room for the next element, whose value the reader stands before.</summary>
    public void Expect<TReader>(ref TReader reader, uint key, long limit)
        where TReader : struct, IWireReader, allows ref struct
    {
        if (IsFull)
        {
            Grow(reader.CountAhead(key, limit));
        }
    }

    public void Add(T item)
    {
        if (IsFull)
        {
            Grow(0);
        }

        items![count++] = item;
    }

    /// <summary>Adds one integer or enum value.</summary>
    public void AddVarint<TReader>(ref TReader reader)
        where TReader : struct, IWireReader, allows ref struct
    {
        ulong value = reader.ReadUInt64();
        Add(Unsafe.SizeOf<T>() == sizeof(long) ? Unsafe.BitCast<ulong, T>(value) : Unsafe.BitCast<int, T>((int)value));
    }

    /// <summary>Adds a run of integers or enum values.</summary>
    public void AddPacked<TReader>(ref TReader reader)
        where TReader : struct, IWireReader, allows ref struct
    {
        long end = reader.ReadLimit();
        int expected = reader.CountVarints(end);
        if (expected > (items?.Length ?? 0) - count)
        {
            Grow(expected);
        }

        while (reader.IsBefore(end))
        {
            AddVarint(ref reader);
        }

        if (!reader.IsAt(end))
        {
            throw WireError.ReadPastPacked();
        }
    }

    /// <summary>Null when no element came.</summary>
    public T[]? ToArray()
    {
        if (items is not null && count != items.Length)
        {
            Array.Resize(ref items, count);
        }

        return items;
    }

    private readonly bool IsFull => items is null || count == items.Length;

    private void Grow(int expected)
    {
        // At least doubling keeps the cost in proportion when other fields stand between the elements.
        int added = Math.Max(expected > 0 ? expected : SmallestGuess, count);
        Array.Resize(ref items, checked(count + added));
    }
}
