/*
 * Writes and reads each sample message with our serializers and with Google.Protobuf. Setup
 * encodes the sample, picks the two calls and the parser for its type, and parses the same bytes
 * into Google's own object, so both sides work on equal content. The witness alias keeps Google's
 * classes apart from ours of the same names.
 */
extern alias witness;

using BenchmarkDotNet.Attributes;
using Google.Protobuf;
using Tavu.Scheme;

namespace Benchmarks.Messages;

/// <summary>Our serializers against Google.Protobuf on the same messages.</summary>
[MemoryDiagnoser]
[HideColumns("Error", "StdDev", "RatioSD", "Gen0", "Gen1", "Gen2")]
public abstract class ProtobufBenchmarks
{
    private protected byte[] data = [];
    private protected Func<byte[]> write = null!;
    private protected Func<object> read = null!;
    private protected Google.Protobuf.IMessage peer = null!;
    private protected MessageParser parser = null!;

    /// <summary>
    /// Each name needs a sample in Samples.ByName and a case in Setup.
    /// </summary>
    [Params("HandshakeAck", "BaseAttrib", "OnChatEvent", "ClubData", "ChronoQueryRankReply")]
    public string Message { get; set; } = "";

    [GlobalSetup]
    public void Setup()
    {
        Tavu.IMessage message = Samples.ByName[Message];
        // Encoded first, since parsing the peer below needs the bytes; the read functions fetch
        // them from the field at each call.
        data = MessageCodec.Encode(message)!;
        (write, read, parser) = message switch
        {
            HandshakeAck it => Case(
                () => HandshakeAckSerializer.SerializeToBytes(it),
                () => HandshakeAckSerializer.Deserialize(data),
                witness::Common.HandshakeAck.Parser),
            BaseAttrib it => Case(
                () => BaseAttribSerializer.SerializeToBytes(it),
                () => BaseAttribSerializer.Deserialize(data),
                witness::Common.BaseAttrib.Parser),
            OnChatEvent it => Case(
                () => OnChatEventSerializer.SerializeToBytes(it),
                () => OnChatEventSerializer.Deserialize(data),
                witness::Chatting.OnChatEvent.Parser),
            ClubData it => Case(
                () => ClubDataSerializer.SerializeToBytes(it),
                () => ClubDataSerializer.Deserialize(data),
                witness::Club.ClubData.Parser),
            ChronoQueryRankReply it => Case(
                () => ChronoQueryRankReplySerializer.SerializeToBytes(it),
                () => ChronoQueryRankReplySerializer.Deserialize(data),
                witness::Ranking.ChronoQueryRankReply.Parser),
            _ => throw new InvalidOperationException(Message),
        };
        // Throws if Google's parser can't read our bytes, so malformed output stops the run before
        // measuring.
        peer = parser.ParseFrom(data);
    }

    /// <summary>
    /// Gives all cases one tuple type: the lambdas return different classes, and Func&lt;object&gt;
    /// takes them all.
    /// </summary>
    private static (Func<byte[]> Write, Func<object> Read, MessageParser Parser) Case(
        Func<byte[]> write, Func<object> read, MessageParser parser) => (write, read, parser);
}

public class ProtobufWriting : ProtobufBenchmarks
{
    [Benchmark(Baseline = true)]
    public byte[] Google() => peer.ToByteArray();

    /// <summary>
    /// Goes through a delegate, whose call is part of the time.
    /// </summary>
    [Benchmark]
    public byte[] Ours() => write();
}

public class ProtobufReading : ProtobufBenchmarks
{
    [Benchmark(Baseline = true)]
    public object Google() => parser.ParseFrom(data);

    [Benchmark]
    public object Ours() => read();
}
