/*
 * Writes 256 frames of a 16, a 32 and a 64 bit integer to one array, big-endian, then reads them
 * back, in three ways: by slicing a span, by an offset kept in a field, and by the buffer classes.
 * Each method starts at the front of the same array and returns the sum of what it read, so the
 * work can't be optimised away and the results can be compared.
 */
using System.Buffers.Binary;
using BenchmarkDotNet.Attributes;
using zorv.utils;

namespace Benchmarks.Framework.Core;

/// <summary>A frame of integers of different width, written and read back.</summary>
[MemoryDiagnoser]
public class BufferAccess
{
    private const int Frames = 256;
    /// <summary>
    /// 2 + 4 + 8 bytes, so the array holds 256 * 14 = 3584 bytes and each pass ends exactly at its
    /// end.
    /// </summary>
    private const int FrameSize = 14;

    private readonly byte[] buffer = new byte[Frames * FrameSize];
    private readonly ByteBufferWriterBE writer;
    private readonly ByteBufferReaderBE reader;
    private int offset;

    public BufferAccess()
    {
        writer = new ByteBufferWriterBE(buffer);
        reader = new ByteBufferReaderBE(buffer);
    }

    [Benchmark(Baseline = true, OperationsPerInvoke = Frames)]
    public long BinaryPrimitivesOnSpan()
    {
        long sum = 0L;
        Span<byte> span = buffer.AsSpan();
        for (int i = 0; i < Frames; i++)
        {
            // i stays below 256, so the cast to short loses nothing.
            BinaryPrimitives.WriteInt16BigEndian(span, (short)i);
            span = span[2..];
            BinaryPrimitives.WriteInt32BigEndian(span, i);
            span = span[4..];
            BinaryPrimitives.WriteInt64BigEndian(span, i);
            span = span[8..];
        }

        // The slices have used the span up, so reading needs a new one from the start.
        span = buffer.AsSpan();
        for (int i = 0; i < Frames; i++)
        {
            sum += BinaryPrimitives.ReadInt16BigEndian(span);
            span = span[2..];
            sum += BinaryPrimitives.ReadInt32BigEndian(span);
            span = span[4..];
            sum += BinaryPrimitives.ReadInt64BigEndian(span);
            span = span[8..];
        }

        // Each frame adds 3 * i, so the sum is 3 * (0 + 1 + ... + 255) = 97,920.
        return sum;
    }

    /// <summary>As code must that shares its cursor with the methods it calls.</summary>
    [Benchmark(OperationsPerInvoke = Frames)]
    public long BinaryPrimitivesWithCursor()
    {
        long sum = 0L;
        offset = 0;
        for (int i = 0; i < Frames; i++)
        {
            BinaryPrimitives.WriteInt16BigEndian(buffer.AsSpan(offset), (short)i);
            offset += 2;
            BinaryPrimitives.WriteInt32BigEndian(buffer.AsSpan(offset), i);
            offset += 4;
            BinaryPrimitives.WriteInt64BigEndian(buffer.AsSpan(offset), i);
            offset += 8;
        }

        offset = 0;
        for (int i = 0; i < Frames; i++)
        {
            sum += BinaryPrimitives.ReadInt16BigEndian(buffer.AsSpan(offset));
            offset += 2;
            sum += BinaryPrimitives.ReadInt32BigEndian(buffer.AsSpan(offset));
            offset += 4;
            sum += BinaryPrimitives.ReadInt64BigEndian(buffer.AsSpan(offset));
            offset += 8;
        }

        return sum;
    }

    [Benchmark(OperationsPerInvoke = Frames)]
    public long ByteBuffer()
    {
        long sum = 0L;
        (ByteBufferWriterBE writer, ByteBufferReaderBE reader) = (this.writer, this.reader);
        // The writer and the reader are kept between calls; without the reset, a second call would
        // go on where the first ended, at the end of the array.
        writer.ResetPosition(0);
        for (int i = 0; i < Frames; i++)
        {
            writer.WriteInt16((short)i);
            writer.WriteInt32(i);
            writer.WriteInt64(i);
        }

        reader.ResetPosition(0);
        for (int i = 0; i < Frames; i++)
        {
            sum += reader.ReadInt16();
            sum += reader.ReadInt32();
            sum += reader.ReadInt64();
        }

        return sum;
    }
}
