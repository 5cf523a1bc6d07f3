using battlelogic.clientframework;
using Framework.Tests.Services.Messages;
using zorv.codec;
using zorv.exception;
using zorv.utils;

namespace Framework.Tests.Services;

public class BattleFrameTests
{
    private static readonly ByteBufferPool pool = new(4096, 4);

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void FramesThatArriveByteByByteAreTakenOneByOne(bool bigEndian)
    {
        Move[] moves =
        [
            new Move { Unit = 1 },
            new Move { Unit = 2, Path = new byte[1000] },
            new Move { Unit = 3, Path = new byte[20000] },
        ];
        byte[] buffer = new byte[50000];
        IByteBufferWriter writer = bigEndian ? new ByteBufferWriterBE(buffer) : new ByteBufferWriterLE(buffer);
        BattleProtobufEncoder encoder = Encoder(7);
        encoder.CompressSizeLimit = 100;
        Array.ForEach(moves, move => encoder.Encode(move, writer));
        byte[] head = bigEndian ? [0, 0, 0, 10, 0, 7] : [10, 0, 0, 0, 7, 0];
        Assert.Equal(head, buffer[..6]);
        Assert.InRange(writer.Position, 100, 1000);

        var received = new List<object>();
        int start = 0;
        for (int end = 0; end <= writer.Position; end++)
        {
            IByteBufferReader reader = bigEndian
                ? new ByteBufferReaderBE(buffer, start, end)
                : new ByteBufferReaderLE(buffer, start, end);
            if (Decoder(7).Decode(reader) is { } message)
            {
                received.Add(message);
            }

            Assert.True(reader.Position == 0 || reader.ReadableBytes == 0);
            start += reader.Position;
        }

        Assert.Equal(moves.Select(Describe), received.Cast<Move>().Select(Describe));
        static (int, int) Describe(Move move) => (move.Unit, move.Path.Length);
    }

    [Fact]
    public void OnlyWhatIsLongerThanTheLimitAndCanBeCompressedIs()
    {
        // The body has a head of its own: two bytes for the field and its length.
        byte[] random = new byte[5000];
        new Random(1).NextBytes(random);
        Assert.Equal(100 + 6, Head(new byte[98], limit: 100));
        Assert.True(Head(new byte[99], limit: 100) < 0);
        Assert.Equal(101 + 6, Head(new byte[99], limit: 0));

        // Neither the pool's buffers nor the room that is left hold what random bytes grow to.
        Assert.Equal(5003 + 6, Head(random, limit: 100));
        Assert.Equal(1003 + 6, Head(random[..1000], limit: 100, room: 1009));

        int Head(byte[] path, int limit, int room = 9000)
        {
            byte[] buffer = new byte[room];
            var writer = new ByteBufferWriterBE(buffer);
            BattleProtobufEncoder encoder = Encoder(7);
            encoder.CompressSizeLimit = limit;
            encoder.Encode(new Move { Path = path }, writer);
            var reader = new ByteBufferReaderBE(buffer, 0, writer.Position);
            int head = reader.GetInt32();
            Assert.Equal(path, ((Move)Decoder(7).Decode(reader)!).Path);
            return head;
        }
    }

    [Fact]
    public void AMessageThatCanNotBeSentLeavesTheWriterWhereItWas()
    {
        var writer = new ByteBufferWriterBE(new byte[20]);
        writer.WriteInt32(0);
        Assert.Equal(
            $"missing message encoder {typeof(Moved).FullName}",
            Assert.Throws<Exception>(() => Encoder(7).Encode(new Moved(), writer)).Message);
        Assert.Throws<ArgsException>(() => Encoder(65536 + 7).Encode(new Move(), writer));
        Assert.Throws<NotSupportedException>(() => Encoder(7).Encode(new Move { Path = new byte[20] }, writer));
        Assert.Equal(4, writer.Position);
        writer.SkipBytes(12);
        Assert.ThrowsAny<ArgumentException>(() => Encoder(7).Encode(new Move(), writer));
    }

    [Fact]
    public void LengthsThatNoFrameHasAreRefusedBeforeAnythingIsTaken()
    {
        BattleProtobufDecoder decoder = Decoder(7);
        foreach (int length in new[] { 0, 5, 4194304, int.MaxValue, int.MinValue, -1 })
        {
            byte[] buffer = new byte[10];
            new ByteBufferWriterBE(buffer).WriteInt32(length);
            var reader = new ByteBufferReaderBE(buffer);
            string message = (length & int.MaxValue).ToString();
            Assert.Equal(message, Assert.Throws<ArgumentException>(() => decoder.Decode(reader)).Message);
            Assert.Equal(0, reader.Position);
        }
    }

    [Fact]
    public void AnUnknownFrameIsTakenBeforeItIsRefused()
    {
        byte[] buffer = new byte[100];
        var writer = new ByteBufferWriterLE(buffer);
        Encoder(40000).Encode(new Move { Unit = 1 }, writer);
        Encoder(7).Encode(new Move { Unit = 2 }, writer);
        var reader = new ByteBufferReaderLE(buffer, 0, writer.Position);
        Assert.Equal("missing message decoder -25536", Assert.Throws<Exception>(() => Decoder(7).Decode(reader)).Message);
        Assert.Equal(2, ((Move)Decoder(7).Decode(reader)!).Unit);
        Assert.Null(Decoder(7).Decode(reader));
    }

    [Fact]
    public void LogTextsTravelGzipped()
    {
        byte[] buffer = new byte[200];
        var writer = new ByteBufferWriterBE(buffer);
        new LogMsgEncoder().Encode("战斗 log", writer);
        var reader = new ByteBufferReaderBE(buffer, 0, writer.Position);
        var decoder = new LogMsgDecoder();
        Assert.Equal("战斗 log", decoder.Decode(reader));
        Assert.Null(decoder.Decode(reader));
        Assert.Throws<ArgumentNullException>(() => new LogMsgEncoder().Encode(5));
    }

    internal static BattleProtobufEncoder Encoder(int id) =>
        new(new() { [typeof(Move)] = new ProtobufNetSchema(id, typeof(Move), null) }, pool);

    internal static BattleProtobufDecoder Decoder(int id) =>
        new(new() { [id] = new ProtobufNetSchema(id, typeof(Move), null) }, pool);
}
