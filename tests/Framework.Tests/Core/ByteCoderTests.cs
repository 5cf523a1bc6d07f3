/*
 * Checks the fixed-width integer coders for byte arrays and streams against one table of expected
 * bytes, then the bit helpers and the test for primitive types. Each table row joins an array
 * getter and setter with a stream reader and writer of the same width and byte order. One theory
 * sends the same 64-bit value through all four, so a row passes only if its coders agree on which
 * bytes to keep and in what order. The bit tests use BitArray as the reference and then pin down
 * the limits of BitOpt. The tests share nothing but a read-only constant.
 */
using System.Collections;
using zorv.exception;
using zorv.utils;

namespace Framework.Tests.Core;

public class ByteCoderTests
{
    /// <summary>
    /// Every byte is different and has its top bit set, so a swapped byte shows in the hex and a
    /// wrong sign extension shows in the number. The literal is above long.MaxValue, hence
    /// unchecked.
    /// </summary>
    private static readonly long value = unchecked((long)0x8182_8384_8586_8788);

    /// <summary>
    /// The lambdas adapt coders that work on int: the cast drops the upper half of the value, and
    /// the result widens back to long with the sign the getter gave it. The 8-byte coders already
    /// have the right signature and are passed directly.
    /// </summary>
    public static TheoryData<int, Func<byte[], int, long>, Action<byte[], int, long>, Func<Stream, long>, Action<Stream, long>, string>
        Coders => new()
    {
        {
            1, (m, i) => ByteArrayCoder.GetByte(m, i), (m, i, v) => ByteArrayCoder.SetByte(m, i, (int)v),
            s => StreamCoder.ReadByte(s), (s, v) => StreamCoder.WriteByte(s, (int)v), "88"
        },
        {
            2, (m, i) => ByteArrayCoder.GetShort(m, i), (m, i, v) => ByteArrayCoder.SetShort(m, i, (int)v),
            s => StreamCoder.ReadShortBE(s), (s, v) => StreamCoder.WriteShortBE(s, (int)v), "8788"
        },
        {
            2, (m, i) => ByteArrayCoder.GetShortLE(m, i), (m, i, v) => ByteArrayCoder.SetShortLE(m, i, (int)v),
            s => StreamCoder.ReadShortLE(s), (s, v) => StreamCoder.WriteShortLE(s, (int)v), "8887"
        },
        {
            3, (m, i) => ByteArrayCoder.GetUnsignedMedium(m, i), (m, i, v) => ByteArrayCoder.SetMedium(m, i, (int)v),
            s => StreamCoder.ReadUnsignedMediumBE(s), (s, v) => StreamCoder.WriteMediumBE(s, (int)v), "868788"
        },
        {
            3, (m, i) => ByteArrayCoder.GetUnsignedMediumLE(m, i), (m, i, v) => ByteArrayCoder.SetMediumLE(m, i, (int)v),
            s => StreamCoder.ReadUnsignedMediumLE(s), (s, v) => StreamCoder.WriteMediumLE(s, (int)v), "888786"
        },
        {
            4, (m, i) => ByteArrayCoder.GetInt(m, i), (m, i, v) => ByteArrayCoder.SetInt(m, i, (int)v),
            s => StreamCoder.ReadIntBE(s), (s, v) => StreamCoder.WriteIntBE(s, (int)v), "85868788"
        },
        {
            4, (m, i) => ByteArrayCoder.GetIntLE(m, i), (m, i, v) => ByteArrayCoder.SetIntLE(m, i, (int)v),
            s => StreamCoder.ReadIntLE(s), (s, v) => StreamCoder.WriteIntLE(s, (int)v), "88878685"
        },
        { 8, ByteArrayCoder.GetLong, ByteArrayCoder.SetLong, StreamCoder.ReadLongBE, StreamCoder.WriteLongBE, "8182838485868788" },
        { 8, ByteArrayCoder.GetLongLE, ByteArrayCoder.SetLongLE, StreamCoder.ReadLongLE, StreamCoder.WriteLongLE, "8887868584838281" },
    };

    /// <summary>
    /// The rows hold delegates, which xUnit cannot serialise, so they are enumerated when the test
    /// runs and not at discovery.
    /// </summary>
    [Theory]
    [MemberData(nameof(Coders), DisableDiscoveryEnumeration = true)]
    public void EveryWidthKeepsTheLowBytesInItsOrder(
        int width,
        Func<byte[], int, long> get,
        Action<byte[], int, long> set,
        Func<Stream, long> read,
        Action<Stream, long> write,
        string expected)
    {
        // Mediums are never negative; the other widths are signed, a byte apart.
        long truncated = width switch
        {
            1 => value & 0xFF,
            2 => (short)value,
            3 => value & 0xFFFFFF,
            4 => (int)value,
            _ => value,
        };

        // The value goes to index 1 with a spare byte on either side, which must stay zero. Width
        // 2 in big-endian order gives 00 8788 00.
        byte[] memory = new byte[width + 2];
        set(memory, 1, value);
        Assert.Equal("00" + expected + "00", Convert.ToHexString(memory));
        Assert.Equal(truncated, get(memory, 1));
        // The array has width + 2 bytes, so 2 is the last valid start and the second index tried
        // is 3. With int.MaxValue, a check that adds the width to the index would wrap to a
        // negative number and let it through.
        Assert.All([-1, memory.Length - width + 1, int.MinValue, int.MaxValue], index =>
        {
            Assert.Throws<IndexOutOfRangeException>(() => set(memory, index, 0));
            Assert.Throws<IndexOutOfRangeException>(() => get(memory, index));
        });

        var stream = new MemoryStream();
        write(stream, value);
        Assert.Equal(expected, Convert.ToHexString(stream.ToArray()));
        stream.Position = 0;
        Assert.Equal(truncated, read(stream));

        // A stream that ends within the value must not be taken for one that goes on with ones.
        stream.Position = 1;
        // Starting at 1 leaves width - 1 bytes: none for a single byte, seven for a long.
        Assert.Throws<EndOfStreamException>(() => read(stream));
    }

    [Fact]
    public void ABitArrayBehavesAsTheClassLibraryS()
    {
        // The sizes follow size / 64 + 1: 0 and 63 bits take one word, but 64 already takes two.
        Assert.Equal([1, 1, 2, 3], new[] { 0, 63, 64, 128 }.Select(size => BitOpt.NewBitArrayLong(size).Length));
        // The fixed seed repeats the same sequence on each run, so a failure can be reproduced.
        var random = new Random(3);
        long[] bits = BitOpt.NewBitArrayLong(300);
        var expected = new BitArray(300);
        for (int i = 0; i < 5000; i++)
        {
            int bit = random.Next(300);
            expected[bit] = random.Next(2) == 0;
            if (expected[bit])
            {
                BitOpt.SetBit(bits, bit);
            }
            else
            {
                BitOpt.ClearBit(bits, bit);
            }

            // The bit read is drawn apart from the one just written, so a write that disturbs
            // other bits is noticed.
            int other = random.Next(300);
            Assert.Equal(expected[other], BitOpt.IsSetBit(bits, other));
        }

        Assert.Throws<IndexOutOfRangeException>(() => BitOpt.SetBit(bits, -1));
        Assert.Throws<IndexOutOfRangeException>(() => BitOpt.SetBit(bits, bits.Length * 64));
    }

    [Fact]
    public void BitsOfIntegersWrapAroundAndMasksAreChecked()
    {
        // The index counts modulo the width of the integer: 33 becomes bit 1 of an int, and 65
        // below becomes bit 1 of a long.
        Assert.Equal(2, BitOpt.SetBit(0, 33));
        Assert.Equal(long.MinValue, BitOpt.SetBit(0L, 63));
        Assert.Equal(~2L, BitOpt.ClearBit(-1L, 65));
        Assert.True(BitOpt.IsSetBit(int.MinValue, 31));
        // The shift has to be done on a long. On an int, 32 would wrap to 0 and find the lowest
        // bit set.
        Assert.False(BitOpt.IsSetBit(1L, 32));
        Assert.Equal((int.MinValue, long.MinValue), (BitOpt.Idx2maskInt(31), BitOpt.Idx2maskLong(63)));
        // Making a mask does not wrap as setting a bit does; an index outside the width is
        // refused.
        Assert.Equal("bit error", Assert.Throws<ArgsException>(() => BitOpt.Idx2maskInt(32)).Message);
        Assert.Equal("bit error", Assert.Throws<ArgsException>(() => BitOpt.Idx2maskLong(-1)).Message);
    }

    /// <summary>
    /// This differs from Type.IsPrimitive both ways: string counts here and char does not. An
    /// enumeration is refused although its type code is that of its underlying integer.
    /// </summary>
    [Fact]
    public void CharactersDecimalsEnumerationsAndOptionalValuesAreNotPrimitive()
    {
        Assert.All([typeof(bool), typeof(sbyte), typeof(ulong), typeof(float), typeof(string)],
            type => Assert.True(Primitive.IsPrimitive(type)));
        Assert.All([typeof(char), typeof(decimal), typeof(DayOfWeek), typeof(int?), typeof(object)],
            type => Assert.False(Primitive.IsPrimitive(type)));
    }
}
