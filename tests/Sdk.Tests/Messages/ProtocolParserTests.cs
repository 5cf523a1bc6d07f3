/*
 * Fixes the wire format of ProtocolParser byte by byte. The tables give input or output as hex
 * together with a call and its value or fault, and the theories run them on memory streams.
 * Further tests cover skipping, text forms and the StreamRead wrapper that counts its position.
 */
using Tavu.ProtocolBuffers;

namespace Sdk.Tests.Messages;

public class ProtocolParserTests
{
    /// <summary>
    /// A varint holds seven bits per byte, lowest first, with the top bit set while more follow:
    /// 300 becomes AC 02. WriteInt32 extends the sign to 64 bits, so -1 takes ten bytes, while the
    /// zigzag forms map -1 to 1 and 1 to 2. A key is the field number times 8 plus the wire type,
    /// so 16 * 8 + 2 = 130 gives 82 01. A lone surrogate is written as the replacement character
    /// U+FFFD.
    /// </summary>
    public static TheoryData<string, Action<Stream>> Written => new()
    {
        { "00", stream => ProtocolParser.WriteUInt32(stream, 0) },
        { "AC02", stream => ProtocolParser.WriteUInt32(stream, 300) },
        { "FFFFFFFF0F", stream => ProtocolParser.WriteUInt32(stream, uint.MaxValue) },
        { "FFFFFFFFFFFFFFFFFF01", stream => ProtocolParser.WriteInt32(stream, -1) },
        { "01", stream => ProtocolParser.WriteZInt32(stream, -1) },
        { "02", stream => ProtocolParser.WriteZInt64(stream, 1) },
        { "00", stream => ProtocolParser.WriteBytes(stream, []) },
        { "03EFBFBD", stream => ProtocolParser.WriteString(stream, "\uD800") },
        { "8201", stream => ProtocolParser.WriteKey(stream, new Key(16, Wire.LengthDelimited)) },
        { "0000C03F", stream => ProtocolParser.WriteFloat(new BinaryWriter(stream), 1.5f) },
        { "FEFFFFFFFFFFFFFF", stream => ProtocolParser.WriteSFixed64(new BinaryWriter(stream), -2) },
    };

    [Theory]
    [MemberData(nameof(Written))]
    public void Writes(string hex, Action<Stream> write)
    {
        var stream = new MemoryStream();
        write(stream);
        Assert.Equal(hex, Convert.ToHexString(stream.ToArray()));
    }

    /// <summary>
    /// Longer spellings than needed are accepted: 80 00 is 0, and the length 83 00 comes back from
    /// ReadValueBytes in its short form 03. ReadInt32 drops bits above the 32nd, so 80 80 80 80 10,
    /// which is 2^32, gives 0. ReadKey with a first byte takes more from the stream only if that
    /// byte has its top bit set: 08 needs nothing, 82 needs one more.
    /// </summary>
    public static TheoryData<string, Func<Stream, object>, object> Reads => new()
    {
        { "FFFFFFFF0F", stream => ProtocolParser.ReadUInt32(stream), uint.MaxValue },
        { "8000", stream => ProtocolParser.ReadUInt32(stream), 0u },
        { "FFFFFFFFFFFFFFFFFF01", stream => ProtocolParser.ReadUInt64(stream), ulong.MaxValue },
        { "FFFFFFFF0F", stream => ProtocolParser.ReadInt32(stream), -1 },
        { "8080808010", stream => ProtocolParser.ReadInt32(stream), 0 },
        { "03", stream => ProtocolParser.ReadZInt32(stream), -2 },
        { "FFFFFFFFFFFFFFFFFF01", stream => ProtocolParser.ReadZInt64(stream), long.MinValue },
        { "00", stream => ProtocolParser.ReadString(stream), "" },
        { "8201", stream => ProtocolParser.ReadKey(stream), new Key(16, Wire.LengthDelimited) },
        { "", stream => ProtocolParser.ReadKey(0x08, stream), new Key(1, Wire.Varint) },
        { "01", stream => ProtocolParser.ReadKey(0x82, stream), new Key(16, Wire.LengthDelimited) },
        { "", stream => ProtocolParser.ReadKey(0x00, stream), new Key(0, Wire.Varint) },
        { "000000000000F8BF", stream => ProtocolParser.ReadDouble(stream), -1.5 },
        { "0000C03F", stream => ProtocolParser.ReadFloat(stream), 1.5f },
        { "8300616263", stream => Value(stream, Wire.LengthDelimited), "03616263" },
        { "01020304", stream => Value(stream, Wire.Fixed32), "01020304" },
        { "AC02", stream => Value(stream, Wire.Varint), "AC02" },
    };

    [Theory]
    [MemberData(nameof(Reads))]
    public void ReadsAllOfAValue(string hex, Func<Stream, object> read, object expected)
    {
        var stream = new MemoryStream(Convert.FromHexString(hex));
        Assert.Equal(expected, read(stream));
        // A reader must stop exactly at the end of its value, or the next field would be read from
        // the wrong place.
        Assert.Equal(stream.Length, stream.Position);
    }

    /// <summary>
    /// Four bytes of a varint carry 28 bits, so the fifth may hold only four more: 0F passes and 10
    /// is too large. In the same way the tenth byte of a 64-bit value may be at most 01. A bool
    /// must be the single byte 00 or 01, and even 81 00, another spelling of 1, is refused. When a
    /// length of 5 meets three bytes, the message names the two that are missing and the three that
    /// came.
    /// </summary>
    public static TheoryData<string, Action<Stream>, Type, string> Faults => new()
    {
        { "", stream => ProtocolParser.ReadInt64(stream), typeof(IOException), "Stream ended too early" },
        {
            "FFFFFFFF10", stream => ProtocolParser.ReadUInt32(stream), typeof(ProtocolBufferException),
            "Got larger VarInt than 32bit unsigned"
        },
        {
            "8080808080", stream => ProtocolParser.ReadUInt32(stream), typeof(ProtocolBufferException),
            "Got larger VarInt than 32bit unsigned"
        },
        {
            "FFFFFFFFFFFFFFFFFF02", stream => ProtocolParser.ReadUInt64(stream), typeof(ProtocolBufferException),
            "Got larger VarInt than 64 bit unsigned"
        },
        { "02", stream => ProtocolParser.ReadBool(stream), typeof(ProtocolBufferException), "Invalid boolean value" },
        { "8100", stream => ProtocolParser.ReadBool(stream), typeof(ProtocolBufferException), "Invalid boolean value" },
        { "05616263", stream => ProtocolParser.ReadBytes(stream), typeof(ProtocolBufferException), "Expected 2 got 3" },
        { "05616263", stream => Value(stream, Wire.LengthDelimited), typeof(ProtocolBufferException), "Expected 2 got 3" },
        {
            "80808080808080808080", stream => ProtocolParser.ReadVarIntBytes(stream), typeof(ProtocolBufferException),
            "VarInt too long, more than 10 bytes"
        },
        { "", stream => ProtocolParser.SkipKey(stream, new Key(1, (Wire)3)), typeof(NotImplementedException), "Unknown wire type: 3" },
        { "", stream => Value(stream, (Wire)4), typeof(NotImplementedException), "Unknown wire type: 4" },
        { "010203", stream => ProtocolParser.ReadFloat(stream), typeof(Exception), "short read buffer" },
    };

    /// <summary>
    /// Assert.Throws wants exactly the given class, so the row with typeof(Exception) doesn't
    /// accept a derived one.
    /// </summary>
    [Theory]
    [MemberData(nameof(Faults))]
    public void NamesWhatIsWrong(string hex, Action<Stream> read, Type fault, string message) =>
        Assert.Equal(message, Assert.Throws(fault, () => read(new MemoryStream(Convert.FromHexString(hex)))).Message);

    /// <summary>
    /// The expected end includes the length byte: 1 + 3 = 4. In the last row no content follows,
    /// yet the position still moves to 4, because a MemoryStream can be placed beyond its end.
    /// </summary>
    [Theory]
    [InlineData(Wire.Varint, "AC02", 2)]
    [InlineData(Wire.Fixed32, "01020304", 4)]
    [InlineData(Wire.Fixed64, "0102030405060708", 8)]
    [InlineData(Wire.LengthDelimited, "03616263", 4)]
    [InlineData(Wire.LengthDelimited, "03", 4)]
    public void SkipsAValueByItsLayout(Wire wireType, string hex, int end)
    {
        var stream = new MemoryStream(Convert.FromHexString(hex));
        ProtocolParser.SkipKey(stream, new Key(1, wireType));
        Assert.Equal(end, stream.Position);
    }

    [Fact]
    public void SkipsBytesAlsoWhereItCannotSeek()
    {
        // The 9 behind the five skipped bytes shows that neither too few nor too many were taken.
        // The one-way stream gives three at a time, so skipping there has to read repeatedly.
        foreach (Stream stream in new Stream[] { new MemoryStream([5, 1, 2, 3, 4, 5, 9]), new OneWayStream([5, 1, 2, 3, 4, 5, 9]) })
        {
            ProtocolParser.SkipBytes(stream);
            Assert.Equal(9, stream.ReadByte());
        }
    }

    [Fact]
    public void KeysAndRawFieldsDescribeThemselves()
    {
        Assert.Equal("[Key: 16, LengthDelimited]", new Key(16, Wire.LengthDelimited).ToString());
        // Wire type 3 has no name in the enum and is printed as a number. The value appears only
        // as its length.
        Assert.Equal("[KeyValue: 16, 3, 2 bytes]", new KeyValue(new Key(16, (Wire)3), [1, 2]).ToString());
    }

    [Fact]
    public void APositionStreamCountsAndSkipsForward()
    {
        var stream = new StreamRead(new OneWayStream(new byte[26000]));
        // The stream underneath can't seek, so moving forward has to read and discard the bytes.
        Assert.Equal(25000, stream.Seek(25000, SeekOrigin.Current));
        Assert.Equal(0, stream.ReadByte());
        Assert.Equal(25001, stream.Position);
        // Only 999 bytes are left, so the move ends at 26000 and raises no error.
        Assert.Equal(26000, stream.Seek(5000, SeekOrigin.Current));
        // Moving back, or from another origin than the current position, is refused.
        Assert.Throws<NotImplementedException>(() => stream.Seek(-1, SeekOrigin.Current));
        Assert.Throws<NotImplementedException>(() => stream.Seek(1, SeekOrigin.Begin));
    }

    /// <summary>
    /// Returns hex text, so the tables can state the expected bytes as plain strings.
    /// </summary>
    private static string Value(Stream stream, Wire wireType) =>
        Convert.ToHexString(ProtocolParser.ReadValueBytes(stream, new Key(1, wireType)));
}
