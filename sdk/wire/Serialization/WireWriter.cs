using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Text;

namespace Tavu.ProtocolBuffers;

/// <summary>
/// What the generated serializers write into: one buffer that grows. Nested values are written in place, behind room
/// for a one-byte length, and moved only when their length needs more.
/// </summary>
/// <remarks>
/// A key is given as it stands on the wire, its first byte lowest. The methods that take a key leave out what is not
/// set; <see cref="Key"/>, <see cref="Varint"/>, <see cref="Text"/> and <see cref="Block"/> write always.
/// </remarks>
internal sealed class WireWriter : IDisposable
{
    private const int LongestVarint = 10;
    private const int LongestField = 2 + LongestVarint;
    private const int SmallestBuffer = 256;
    private const int LargestSpareBuffer = 1024 * 1024;

    // Texts of up to this many characters always have a one-byte length.
    private const int ShortText = 0x7F / 3;

    [ThreadStatic]
    private static WireWriter? spare;

    private byte[] buffer = [];
    private int position;

    // The start of the outermost value that is not complete yet; 0 between fields.
    private int open;

    private MemoryStreamStack? stack;
    private MemoryStream? scratch;
    private Stream? target;

    private WireWriter()
    {
    }

    /// <summary>A writer whose disposal passes on to a stream what was written, also when writing failed half-way.</summary>
    public static WireWriter Rent(Stream target)
    {
        ArgumentNullException.ThrowIfNull(target);
        WireWriter writer = Rent();
        writer.target = target;
        return writer;
    }

    /// <summary>
    /// An empty writer, to be disposed. It uses a stream of <see cref="ProtocolParser.Stack"/> if a pool is installed
    /// there, and otherwise the thread's spare buffer.
    /// </summary>
    public static WireWriter Rent()
    {
        WireWriter writer = spare ?? new WireWriter();
        spare = null;
        if (ProtocolParser.Stack is var stack && stack.GetType() != typeof(AllocationStack))
        {
            writer.scratch = stack.Pop();
            writer.stack = stack;
            writer.buffer = writer.scratch.GetBuffer();
        }

        return writer;
    }

    public void Dispose()
    {
        try
        {
            target?.Write(buffer, 0, open == 0 ? position : open - 1);
        }
        finally
        {
            target = null;
            position = open = 0;
            if (scratch is not null)
            {
                stack!.Push(scratch);
                (stack, scratch, buffer) = (null, null, []);
            }

            if (buffer.Length <= LargestSpareBuffer)
            {
                spare = this;
            }
        }
    }

    public byte[] ToArray() => buffer.AsSpan(0, position).ToArray();

    public void Int32(uint key, int value) => Int64(key, value);

    public void Int64(uint key, long value) => UInt64(key, (ulong)value);

    public void UInt64(uint key, ulong value)
    {
        if (value != 0)
        {
            Key(key);
            Varint(value);
        }
    }

    public void Bool(uint key, bool value) => UInt64(key, value ? 1UL : 0UL);

    public void Double(uint key, double value)
    {
        if (value != 0)
        {
            Key(key);
            BinaryPrimitives.WriteDoubleLittleEndian(buffer.AsSpan(position), value);
            position += sizeof(double);
        }
    }

    public void Optional(uint key, long? value)
    {
        if (value.HasValue)
        {
            Key(key);
            Varint((ulong)value.GetValueOrDefault());
        }
    }

    public void Optional(uint key, bool? value) => Optional(key, value.HasValue ? value.Value ? 1L : 0L : null);

    public void Optional(uint key, string? value)
    {
        if (value is not null)
        {
            Key(key);
            Text(value);
        }
    }

    public void Optional(uint key, byte[]? value)
    {
        if (value is not null)
        {
            Key(key);
            Block(value);
        }
    }

    public void String(uint key, string? value)
    {
        if (!string.IsNullOrEmpty(value))
        {
            Key(key);
            Text(value);
        }
    }

    public void Bytes(uint key, byte[]? value)
    {
        if (value is { Length: > 0 })
        {
            Key(key);
            Block(value);
        }
    }

    public void Strings(uint key, string[]? values)
    {
        foreach (string value in values ?? [])
        {
            Key(key);
            Text(value);
        }
    }

    /// <typeparam name="T">A long, an int or an enum over it.</typeparam>
    public void Packed<T>(uint key, T[]? values)
        where T : struct
    {
        if (values is { Length: > 0 })
        {
            int start = Begin(key);
            foreach (T value in values)
            {
                Reserve(LongestVarint);
                Varint(Unsafe.SizeOf<T>() == sizeof(long)
                    ? Unsafe.BitCast<T, ulong>(value)
                    : (ulong)Unsafe.BitCast<T, int>(value));
            }

            End(start);
        }
    }

    /// <summary>Starts a length-delimited value; its start goes to <see cref="End"/>.</summary>
    public int Begin(uint key)
    {
        Key(key);
        position++;
        if (open == 0)
        {
            open = position;
        }

        return position;
    }

    public void End(int start)
    {
        if (open == start)
        {
            open = 0;
        }

        int length = position - start;
        if (length < 0x80)
        {
            buffer[start - 1] = (byte)length;
            return;
        }

        Reserve(LongestVarint);
        int end = position;
        position = start - 1;
        Span<byte> body = buffer.AsSpan(start, length);
        int moved = VarintSize((uint)length) - 1;
        body.CopyTo(buffer.AsSpan(start + moved));
        Varint((uint)length);
        position = end + moved;
    }

    /// <summary>Writes a key and makes room for one varint or double behind it.</summary>
    public void Key(uint key)
    {
        Reserve(LongestField);
        buffer[position++] = (byte)key;
        if (key > 0xFF)
        {
            buffer[position++] = (byte)(key >> 8);
        }
    }

    public void Varint(ulong value)
    {
        byte[] bytes = buffer;
        int index = position;
        while (value >= 0x80)
        {
            bytes[index++] = (byte)(value | 0x80);
            value >>= 7;
        }

        bytes[index++] = (byte)value;
        position = index;
    }

    public void Text(string value)
    {
        ArgumentNullException.ThrowIfNull(value);
        if (value.Length <= ShortText)
        {
            Reserve(1 + (3 * value.Length));
            int length = Encoding.UTF8.GetBytes(value, buffer.AsSpan(position + 1));
            buffer[position] = (byte)length;
            position += 1 + length;
        }
        else
        {
            int length = Encoding.UTF8.GetByteCount(value);
            Reserve(LongestVarint + length);
            Varint((uint)length);
            position += Encoding.UTF8.GetBytes(value, buffer.AsSpan(position));
        }
    }

    public void Block(byte[] value)
    {
        ArgumentNullException.ThrowIfNull(value);
        Reserve(LongestVarint + value.Length);
        Varint((uint)value.Length);
        value.CopyTo(buffer.AsSpan(position));
        position += value.Length;
    }

    private static int VarintSize(uint value) => 1 + (System.Numerics.BitOperations.Log2(value) / 7);

    private void Reserve(int count)
    {
        if (buffer.Length - position < count)
        {
            Grow(count);
        }
    }

    private void Grow(int count)
    {
        int size = Math.Max(SmallestBuffer, checked(position + Math.Max(position, count)));
        if (scratch is null)
        {
            Array.Resize(ref buffer, size);
            return;
        }

        // The stream knows nothing of what stands in its buffer, so it would not carry it over.
        Span<byte> written = buffer.AsSpan(0, position);
        scratch.SetLength(0);
        scratch.Capacity = size;
        buffer = scratch.GetBuffer();
        written.CopyTo(buffer);
    }
}
