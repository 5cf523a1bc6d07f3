/*
 * Checks the byte buffer readers and writers against BinaryPrimitives and at the edges of their
 * window. A reader or writer covers an array from start up to, but not including, end, and its
 * Position counts from start. The factories at the end choose the big or little endian class
 * behind a common interface, so the tests needn't know which one they use. A refused call has to
 * leave the position where it was, so that the caller can go on.
 */
using System.Buffers.Binary;
using zorv.exception;
using zorv.utils;

namespace Framework.Tests.Core;

public class ByteBufferTests
{
    public static TheoryData<bool> BothOrders => [true, false];

    [Theory]
    [MemberData(nameof(BothOrders))]
    public void ValuesAreLaidOutAsTheClassLibraryDoes(bool bigEndian)
    {
        var random = new Random(2);
        byte[] actual = new byte[1000];
        byte[] expected = new byte[1000];
        random.NextBytes(actual);
        // Both arrays start with the same random bytes, so a byte written outside the window, or
        // changed by a skip, shows in the last comparison.
        actual.CopyTo(expected, 0);
        IByteBufferWriter writer = Writer(actual, 3, 990, bigEndian);
        // The reader is on the writer's array and follows it step by step, so it reads what has
        // just been written.
        IByteBufferReader reader = Reader(actual, 3, 990, bigEndian);
        // Eight bytes is the largest size below, so whichever case is drawn fits. Up to seven
        // bytes stay unused at the end.
        while (writer.WritableBytes >= 8)
        {
            long value = random.NextInt64(long.MinValue, long.MaxValue);
            // Has to be taken before the write, which moves Position. The 3 is the window's start,
            // as Position doesn't include it.
            Span<byte> span = expected.AsSpan(3 + writer.Position);
            switch (random.Next(8))
            {
                case 0:
                    writer.WriteByte((byte)value);
                    span[0] = (byte)value;
                    // Get leaves the position alone, so the Read after it has to give the same
                    // value. The other cases rely on this too.
                    Assert.Equal((byte)value, reader.GetByte());
                    Assert.Equal((byte)value, reader.ReadByte());
                    break;
                case 1:
                    writer.WriteInt16((short)value);
                    if (bigEndian)
                    {
                        BinaryPrimitives.WriteInt16BigEndian(span, (short)value);
                    }
                    else
                    {
                        BinaryPrimitives.WriteInt16LittleEndian(span, (short)value);
                    }

                    // The sign has to survive: the bytes FF FE in big endian order are -2 here,
                    // and 65534 when read as unsigned.
                    Assert.Equal((short)value, reader.GetInt16());
                    Assert.Equal((short)value, reader.ReadInt16());
                    break;
                case 2:
                    writer.WriteUInt16((ushort)value);
                    if (bigEndian)
                    {
                        BinaryPrimitives.WriteUInt16BigEndian(span, (ushort)value);
                    }
                    else
                    {
                        BinaryPrimitives.WriteUInt16LittleEndian(span, (ushort)value);
                    }

                    Assert.Equal((ushort)value, reader.GetUInt16());
                    Assert.Equal((ushort)value, reader.ReadUInt16());
                    break;
                case 3:
                    writer.WriteInt32((int)value);
                    if (bigEndian)
                    {
                        // The number 1 is laid out as 00 00 00 01 in this order and as 01 00 00 00
                        // in the other.
                        BinaryPrimitives.WriteInt32BigEndian(span, (int)value);
                    }
                    else
                    {
                        BinaryPrimitives.WriteInt32LittleEndian(span, (int)value);
                    }

                    Assert.Equal((int)value, reader.GetInt32());
                    Assert.Equal((int)value, reader.ReadInt32());
                    break;
                case 4:
                    writer.WriteUInt32((uint)value);
                    if (bigEndian)
                    {
                        BinaryPrimitives.WriteUInt32BigEndian(span, (uint)value);
                    }
                    else
                    {
                        BinaryPrimitives.WriteUInt32LittleEndian(span, (uint)value);
                    }

                    Assert.Equal((uint)value, reader.GetUInt32());
                    Assert.Equal((uint)value, reader.ReadUInt32());
                    break;
                case 5:
                    writer.WriteInt64(value);
                    if (bigEndian)
                    {
                        BinaryPrimitives.WriteInt64BigEndian(span, value);
                    }
                    else
                    {
                        BinaryPrimitives.WriteInt64LittleEndian(span, value);
                    }

                    Assert.Equal(value, reader.GetInt64());
                    Assert.Equal(value, reader.ReadInt64());
                    break;
                case 6:
                    writer.WriteUInt64((ulong)value);
                    if (bigEndian)
                    {
                        BinaryPrimitives.WriteUInt64BigEndian(span, (ulong)value);
                    }
                    else
                    {
                        BinaryPrimitives.WriteUInt64LittleEndian(span, (ulong)value);
                    }

                    Assert.Equal((ulong)value, reader.GetUInt64());
                    Assert.Equal((ulong)value, reader.ReadUInt64());
                    break;
                default:
                    // An odd step puts later values at unaligned offsets, and the bytes passed
                    // over have to keep their old content.
                    writer.SkipBytes(3);
                    reader.SkipBytes(3);
                    break;
            }

            Assert.Equal(writer.Position, reader.Position);
        }

        // Compares the whole arrays, with the 3 bytes before the window and the 10 after it.
        Assert.Equal(expected, actual);
        Assert.Equal(expected[3..(3 + writer.Position)], writer.ToArray());
    }

    [Theory]
    [InlineData(7)]
    [InlineData(-1)]
    [InlineData(int.MaxValue)]
    [InlineData(int.MinValue)]
    public void ALengthOutsideTheWindowMovesNothing(int length)
    {
        // The window has 8 bytes and 2 are skipped below, so 6 are left and 7 is one too many. The
        // largest int would wrap round if it were added to a position, and a negative length would
        // move backwards.
        IByteBufferReader reader = Reader(new byte[20], 10, 18, true);
        IByteBufferWriter writer = Writer(new byte[20], 10, 18, true);
        reader.SkipBytes(2);
        writer.SkipBytes(2);
        // The arrays of 9 bytes have room for 7, so there it is the window that refuses. For the
        // other lengths the window has to be checked before the array, or the exception would be
        // of another type.
        Action[] accesses =
        [
            () => reader.SkipBytes(length),
            () => reader.ReadStream(length),
            () => reader.ReadBlockByteBuffer(length),
            () => reader.GetBytes(new byte[9], 0, length),
            () => reader.ReadBytes(new byte[9], 0, length),
            () => writer.SkipBytes(length),
            () => writer.WriteBytes(new byte[9], 0, length),
        ];
        foreach (Action access in accesses)
        {
            Assert.Equal("buffer overflow", Assert.Throws<InvalidOperationException>(access).Message);
            // Checked after each access, so that one that moves a position can't hide behind the
            // next.
            Assert.Equal((2, 2), (reader.Position, writer.Position));
        }
    }

    [Fact]
    public void TheWindowCanBeUsedToItsLastByteAndNoFurther()
    {
        IByteBufferReader reader = Reader(new byte[8], 2, 6, false);
        reader.ReadInt32();
        Assert.Equal(0, reader.ReadableBytes);
        Assert.Throws<InvalidOperationException>(() => reader.ReadByte());
        // Get has to keep to the window as well, though it moves nothing: the array itself still
        // has two bytes here.
        Assert.Throws<InvalidOperationException>(() => reader.GetInt16());
        Assert.Equal(4, reader.Position);

        IByteBufferWriter writer = Writer(new byte[8], 2, 6, false);
        writer.WriteInt16(1);
        // Two bytes are left and four are wanted. The refused write uses up nothing, so the two
        // can still be written after it.
        Assert.Throws<InvalidOperationException>(() => writer.WriteInt32(1));
        writer.WriteInt16(1);
        Assert.Throws<InvalidOperationException>(() => writer.WriteByte(1));
        Assert.Equal(4, writer.Position);
    }

    [Fact]
    public void PositionsLieInsideTheWindow()
    {
        IByteBufferReader reader = Reader(new byte[8], 2, 6, false);
        reader.ResetPosition(3);
        // The window has 4 bytes, so 3 is the highest position that can be set. The end is refused
        // here, though reading can reach it.
        Assert.Throws<ArgsException>(() => reader.ResetPosition(4));
        Assert.Throws<ArgsException>(() => reader.ResetPosition(-1));
        Assert.Equal(3, reader.Position);
        // An empty window has no position to set, not even 0.
        Assert.Throws<ArgsException>(() => Writer([], 0, 0, false).ResetPosition(0));
        // In turn a start before the array, a start after the end, an end beyond the array, and no
        // array. The tuple type is spelled out because null has none of its own.
        Assert.All<(byte[]? Buffer, int Start, int End)>(
            [(new byte[4], -1, 2), (new byte[4], 3, 2), (new byte[4], 0, 5), (null, 0, 0)], w =>
            {
                Assert.Throws<ArgsException>(() => Reader(w.Buffer!, w.Start, w.End, true));
                Assert.Throws<ArgsException>(() => Writer(w.Buffer!, w.Start, w.End, true));
            });
        Assert.Throws<ArgsException>(() => new ByteBufferReaderLE(null!));
    }

    [Fact]
    public void BlocksAndStreamsShareTheArray()
    {
        byte[] array = [0, 1, 2, 3, 4, 5, 6, 7];
        IByteBufferReader reader = Reader(array, 2, 7, true);
        BlockByteBuffer block = reader.ReadBlockByteBuffer(2);
        // Offset counts from the start of the array, not of the window.
        Assert.Equal((array, 2, 2), (block.Buffer, block.Offset, block.Length));
        Stream stream = reader.ReadStream(2);
        Assert.Equal((0, 2), (stream.Position, stream.Length));
        // The stream covers bytes 4 and 5 of the array, so its first byte is array[4].
        stream.WriteByte(44);
        Assert.Equal(44, array[4]);

        IByteBufferWriter writer = Writer(array, 2, 7, true);
        // Takes the last two of the three bytes and puts them at 2 and 3 in the array.
        writer.WriteBytes([9, 9, 9], 1, 2);
        BlockByteBuffer free = writer.GetWritableBlock();
        // From 4 up to the window's end at 7 there are 3 bytes; the array's last byte isn't among
        // them.
        Assert.Equal((array, 4, 3), (free.Buffer, free.Offset, free.Length));
        BlockByteBuffer data = writer.GetDataBlock();
        Assert.Equal((array, 2, 2), (data.Buffer, data.Offset, data.Length));
        Assert.Equal([9, 9], writer.ToStream().ToArray());
        writer.SkipBytes(3);
        Assert.Equal(0, writer.WritableBytes);
    }

    [Fact]
    public void AShortArrayOnTheOtherSideIsAnArgumentError()
    {
        IByteBufferReader reader = Reader(new byte[8], 0, 8, true);
        IByteBufferWriter writer = Writer(new byte[8], 0, 8, true);
        // 3 + 2 goes beyond the 4 bytes of the caller's array while the window has room for 8, so
        // the error is about the argument and isn't the window's InvalidOperationException.
        Assert.ThrowsAny<ArgumentException>(() => reader.ReadBytes(new byte[4], 3, 2));
        Assert.ThrowsAny<ArgumentException>(() => writer.WriteBytes(new byte[4], 3, 2));
        // The copy has to fail before the position moves, or the bytes would count as read or
        // written.
        Assert.Equal((0, 0), (reader.Position, writer.Position));
    }

    /// <summary>
    /// The window is passed on as it is, so a bad one is refused by the constructor, which the
    /// tests for bad windows rely on.
    /// </summary>
    private static IByteBufferReader Reader(byte[] buffer, int start, int end, bool bigEndian) =>
        bigEndian ? new ByteBufferReaderBE(buffer, start, end) : new ByteBufferReaderLE(buffer, start, end);

    private static IByteBufferWriter Writer(byte[] buffer, int start, int end, bool bigEndian) =>
        bigEndian ? new ByteBufferWriterBE(buffer, start, end) : new ByteBufferWriterLE(buffer, start, end);
}
