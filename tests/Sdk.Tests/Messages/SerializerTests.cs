/*
 * Pins the wire format of the generated serializers with hex written by hand. Two tables run
 * through MessageCodec, one for encoding and one for decoding, and the facts after them call
 * single serializers for map entries, damaged input, length limits, merging and failed writes.
 * Bytes turns spaced hex into input and AssertSame compares messages by content. The last test
 * swaps the shared ProtocolParser.Stack for a CountingStack and has to put the old one back.
 */
using Newtonsoft.Json;
using Tavu;
using Tavu.ProtocolBuffers;
using Tavu.Scheme;

namespace Sdk.Tests.Messages;

/// <summary>What the wire must look like, byte by byte, and the forms in which a serializer reads and writes.</summary>
public class SerializerTests
{
    /// <summary>
    /// Code 4004 is 31 × 128 + 36, so its varint is A4 (36 with the continuation bit) and then 1F
    /// (31). Reason has four letters but five bytes, as 'ü' takes two.
    /// </summary>
    private static readonly CloseMessage close = new() { Code = 4004, Reason = "über" };

    /// <summary>
    /// Whether an empty string is written depends on the message: Name = "" gives 72 00 in
    /// BaseAttrib and nothing in BaseClubInfo. A negative int is widened to 64 bits, so Code = -1
    /// takes ten bytes, and the packed ids [1, -1] take 1 + 10 = 11, which is the 0B in their row.
    /// </summary>
    public static TheoryData<string, IMessage> Encodings => new()
    {
        { "", new CloseMessage() },
        { "", new BaseAttrib() },
        { "", new BaseClubInfo { Name = "" } },
        { "", new ServerList { ServerIds = [] } },
        { "", new Value { Type = Tavu.Scheme.ValueType.String, VString = "" } },
        { "08 A41F 12 05 C3BC626572", close },
        { "08 FFFFFFFFFFFFFFFFFF01", new WireResponse { Code = -1 } },
        { "1A 02 0801 20 01", new WireResponse { Data = [8, 1], RequestID = 1 } },
        { "20 02", new KeepaliveAck { Token = "", TokenVersion = 2 } },
        { "0A 00", new HttpRequest { Request = new RawRequest() } },
        { "12 00", new HttpRequest { Fragment = [] } },
        { "0A 00 12 00", new HttpResponse { Response = new RawResponse(), Fragment = [] } },
        { "820100", new BaseAttrib { Head = "" } },
        { "72 00", new BaseAttrib { Name = "" } },
        { "58 00", new BaseAttrib { Online = false } },
        { "18 00", new BaseAttrib { Zone = 0 } },
        { "8A01 00", new ClubAttrib { Attrib = new BaseAttrib() } },
        { "12 0B 01 FFFFFFFFFFFFFFFFFF01", new ServerList { ServerIds = [1, -1] } },
        { "12 00 12 01 61", new WireHeader { Values = ["", "a"] } },
        { "1A 04 08 05 10 00", new MailItem { ResParams = new() { [5] = 0 } } },
        { "08 01", new Value { Type = Tavu.Scheme.ValueType.Integer, VInt64 = 0 } },
    };

    /// <summary>
    /// ToHexString yields upper case without gaps, so a row may have spaces but no lower-case
    /// digits.
    /// </summary>
    [Theory]
    [MemberData(nameof(Encodings))]
    public void WritesOnlyWhatIsSet(string hex, IMessage message) =>
        Assert.Equal(hex.Replace(" ", ""), Convert.ToHexString(MessageCodec.Encode(message)!));

    /// <summary>
    /// A string missing from the input is read as "" in CloseMessage but stays null in BaseAttrib.
    /// Key 8001 is field 16 as a varint, while Head is field 16 with a length, so the value is
    /// skipped. Key 8800 is 08 written in two bytes and counts as unknown, which leaves Code unset.
    /// In 7A 7F 61 an unknown field claims 127 bytes and has one, and at the top level that is
    /// accepted as the end of the input.
    /// </summary>
    public static TheoryData<string, IMessage> Decodings => new()
    {
        { "", new CloseMessage { Reason = "" } },
        { "08 A41F 12 05 C3BC626572", close },

        // Numbers and layouts that the message does not have, and a short key in a long form.
        { "0A 01 61", new KeepaliveAck { Token = "" } },
        { "0A 01 61 12 01 62", new CloseMessage { Reason = "b" } },
        { "8800 05", new CloseMessage { Reason = "" } },
        { "8001 07", new BaseAttrib() },
        { "3D 01020304 39 0102030405060708 08 01", new CloseMessage { Code = 1, Reason = "" } },
        { "7A 7F 61", new CloseMessage { Reason = "" } },

        // Single elements of a packed field.
        { "10 05 10 06", new ServerList { ServerIds = [5, 6] } },
        { "10 05 12 01 06", new ServerList { ServerIds = [5, 6] } },

        // A record that comes twice is one record.
        {
            "12 02 0801 12 02 1807",
            new ValuePair { Name = "", Value = new() { Type = Tavu.Scheme.ValueType.Integer, VString = "", VInt64 = 7 } }
        },

        { "1A 04 08051001 1A 04 08051002", new MailItem { ResParams = new() { [5] = 2 } } },
        { "12 02 FF61", new CloseMessage { Reason = "\uFFFDa" } },
    };

    /// <summary>
    /// The type of the expected message selects the decoder, so a row needs no type of its own.
    /// </summary>
    [Theory]
    [MemberData(nameof(Decodings))]
    public void ReadsWhatItKnowsAndSkipsTheRest(string hex, IMessage expected) =>
        AssertSame(expected, MessageCodec.Decode(expected.GetType(), Bytes(hex))!);

    /// <summary>Standard writers leave out a map's key or value when it has its type's default.</summary>
    [Fact]
    public void MapEntriesMayLackTheirKeyOrValue()
    {
        // An entry of length zero still adds a pair, here key 0 with value 0.
        AssertSame(new MailItem { ResParams = new() { [0] = 0 } }, MailItemSerializer.Deserialize(Bytes("1A 00")));
        AssertSame(new MailItem { ResParams = new() { [5] = 0 } }, MailItemSerializer.Deserialize(Bytes("1A 02 0805")));
        // 9A01 is the key of field 19, and each entry is three bytes long. The first has only a
        // value (12 01 76, "v") and the second only a key (0A 01 6B, "k").
        AssertSame(
            new BaseAttrib { Ext = new() { [""] = "v", ["k"] = "" } },
            BaseAttribSerializer.Deserialize(Bytes("9A01 03 120176 9A01 03 0A016B")));
        AssertSame(new EnterSceneArgs { Data = new() { [3] = [] } }, EnterSceneArgsSerializer.Deserialize(Bytes("12 02 0803")));
        // A missing message value becomes an empty Value, not null, and its VString is "" as after
        // any decoding of that type.
        MatchGroup group = MatchGroupSerializer.Deserialize(Bytes("32 03 0A016B"));
        AssertSame(new Value { VString = "" }, group.Metadata!["k"]);
    }

    /// <summary>
    /// Both the exact exception type and the text are fixed here. The third row announces five
    /// bytes and has three, which the text reports as 2 and 3. In the last row nine bytes have
    /// already supplied 63 bits, so the tenth may only be 00 or 01, and 02 would be bit 64.
    /// </summary>
    [Theory]
    [InlineData("00", typeof(ProtocolBufferException), "Invalid field id: 0, something went wrong in the stream")]
    [InlineData("08", typeof(IOException), "Stream ended too early")]
    [InlineData("12 05 616263", typeof(ProtocolBufferException), "Expected 2 got 3")]
    [InlineData("0B", typeof(NotImplementedException), "Unknown wire type: 3")]
    [InlineData("08 FFFFFFFFFFFFFFFFFF02", typeof(ProtocolBufferException), "Got larger VarInt than 64 bit unsigned")]
    public void DamageIsNamed(string hex, Type fault, string message)
    {
        Exception raised = Assert.Throws(fault, () => CloseMessageSerializer.Deserialize(Bytes(hex)));
        Assert.Equal(message, raised.Message);
    }

    [Fact]
    public void NestedValuesMustEndAtTheirLength()
    {
        // Length 1 covers the key 08 but not its value 01, so reading the value crosses the limit
        // although the byte is there.
        Assert.Equal("Read past max limit", Fault(() => ValuePairSerializer.Deserialize(Bytes("12 01 0801"))));
        // Here the limit is beyond the data: five bytes are announced and two follow, so the
        // stream ends first and the exception is another one.
        Assert.Throws<EndOfStreamException>(() => ValuePairSerializer.Deserialize(Bytes("12 05 0801")));

        // An unknown field that claims to be longer than any array.
        byte[] huge = Bytes("12 06 7A FFFFFFFF0F");
        // The length FFFFFFFF0F is 4294967295. It has to be checked against the enclosing limit of
        // 6 before anything is skipped or allocated, for an array and for a stream alike.
        Assert.Equal("Read past max limit", Fault(() => ValuePairSerializer.Deserialize(huge)));
        Assert.Equal("Read past max limit", Fault(() => ValuePairSerializer.DeserializeFrom(new MemoryStream(huge))));
        // The packed block is one byte long, but its varint 80 01 needs two.
        Assert.Equal(
            "Read too many bytes in packed data", Fault(() => ServerListSerializer.Deserialize(Bytes("12 01 8001"))));
        // Two of the three bytes are allowed, which cuts the varint A4 1F in half.
        Assert.Equal(
            "Read past max limit",
            Fault(() => CloseMessageSerializer.DeserializeLength(new MemoryStream(Bytes("08 A41F")), 2)));
        // Four bytes are asked for and only three exist.
        Assert.Throws<EndOfStreamException>(() =>
            CloseMessageSerializer.DeserializeLength(new MemoryStream(Bytes("08 A41F")), 4));

        static string Fault(Action read) => Assert.Throws<ProtocolBufferException>(read).Message;
    }

    [Fact]
    public void ALengthDelimitedMessageLeavesTheStreamBehindItself()
    {
        var stream = new MemoryStream();
        CloseMessageSerializer.SerializeLengthDelimited(stream, close);
        CloseMessageSerializer.Serialize(stream, new CloseMessage { Code = 1 });
        // The leading 0A is the length of the first message: three bytes for Code and seven for
        // Reason make ten. The second message, 08 01, has no prefix.
        Assert.Equal("0A08A41F1205C3BC6265720801", Convert.ToHexString(stream.ToArray()));

        stream.Position = 0;
        AssertSame(close, CloseMessageSerializer.DeserializeLengthDelimited(stream));
        // One byte of prefix and ten of content. Reading further would swallow the start of the
        // next message, which DeserializeFrom then reads up to the end of the stream.
        Assert.Equal(11, stream.Position);
        AssertSame(new CloseMessage { Code = 1, Reason = "" }, CloseMessageSerializer.DeserializeFrom(stream));
    }

    /// <summary>
    /// Decoding into an existing instance returns that same instance. List elements are appended,
    /// [1, 2] and 03 giving [1, 2, 3], a number that is present is replaced, and what the input
    /// lacks stays as it was.
    /// </summary>
    [Fact]
    public void ReadingIntoAMessageExtendsIt()
    {
        var list = new ServerList { ZoneId = 3, ServerIds = [1, 2] };
        Assert.Same(list, ServerListSerializer.Deserialize(Bytes("12 01 03"), list));
        AssertSame(new ServerList { ZoneId = 3, ServerIds = [1, 2, 3] }, list);

        ServerListSerializer.Deserialize(Bytes("08 04"), list);
        AssertSame(new ServerList { ZoneId = 4, ServerIds = [1, 2, 3] }, list);
    }

    [Fact]
    public void AMissingElementFailsAndLeavesWhatWasComplete()
    {
        var broken = new WireHeader { Name = "a", Values = [null!] };
        var stream = new MemoryStream();

        Assert.Throws<ArgumentNullException>(() => WireHeaderSerializer.Serialize(stream, broken));
        // Name is complete, and the key 12 of the null element is already out when the failure
        // comes.
        Assert.Equal("0A0161" + "12", Convert.ToHexString(stream.ToArray()));

        // Shortening the stream also moves its position back to zero, so the next check sees only
        // the bytes of its own write.
        stream.SetLength(0);
        WirePacket packet = new() { Header = [new() { Name = "b" }, broken] };
        Assert.Throws<ArgumentNullException>(() => WirePacketSerializer.Serialize(stream, packet));
        // The first header is there in full with its length 03. Of the second only the key 0A has
        // been written: its own partial bytes never reach the outer stream, because the length has
        // to be known before them.
        Assert.Equal("0A030A0162" + "0A", Convert.ToHexString(stream.ToArray()));

        Assert.Throws<ArgumentNullException>(() => WirePacketSerializer.SerializeToBytes(new() { Header = [null!] }));
        Assert.Throws<ArgumentNullException>(() => WirePacketSerializer.Serialize(null!, new()));
    }

    /// <summary>
    /// The stack is static and serves the whole process, so it is saved first and restored in
    /// finally. The body must stay synchronous, since the counts belong to the thread and an await
    /// could continue on another.
    /// </summary>
    [Fact]
    public void AnInstalledStackLendsOneStreamACallAndGetsItBack()
    {
        MemoryStreamStack installed = ProtocolParser.Stack;
        var stack = new CountingStack();
        ProtocolParser.Stack = stack;
        try
        {
            var packet = new WirePacket { Header = [new() { Name = new string('n', 5000), Values = ["v"] }], RequestID = 7 };
            AssertSame(packet.Header, WirePacketSerializer.Deserialize(WirePacketSerializer.SerializeToBytes(packet)).Header!);
            // The nested header needs a length too, yet the whole packet takes just one stream
            // from the stack.
            Assert.Equal((1, 1), (stack.Popped, stack.Pushed));

            Assert.ThrowsAny<ArgumentException>(() => WirePacketSerializer.SerializeToBytes(new() { Header = [null!] }));
            // The stream must come back after a failed write as well, or each failure would cost
            // the stack one.
            Assert.Equal((2, 2), (stack.Popped, stack.Pushed));
        }
        finally
        {
            ProtocolParser.Stack = installed;
        }
    }

    private static byte[] Bytes(string hex) => Convert.FromHexString(hex.Replace(" ", ""));

    /// <summary>
    /// Compares JSON text, so separate instances with equal content pass, while null and "" differ.
    /// Map entries are compared in their order, so expected maps list them as the wire does.
    /// </summary>
    private static void AssertSame(object expected, object actual) =>
        Assert.Equal(JsonConvert.SerializeObject(expected), JsonConvert.SerializeObject(actual));

    private sealed class CountingStack : MemoryStreamStack
    {
        /// <summary>
        /// ThreadStatic works only on static fields, so a second CountingStack on the same thread
        /// would go on counting from the first one's values.
        /// </summary>
        [ThreadStatic]
        private static int popped;

        [ThreadStatic]
        private static int pushed;

        // Other tests write at the same time, on threads of their own.
        public int Popped => popped;

        public int Pushed => pushed;

        public MemoryStream Pop()
        {
            popped++;
            return new MemoryStream();
        }

        /// <summary>
        /// The stream is counted and dropped, and Pop creates a new one each time, so no content
        /// can carry over between calls.
        /// </summary>
        public void Push(MemoryStream stream) => pushed++;

        public void Dispose()
        {
        }
    }
}
