/*
 * Encodes and decodes one message as a whole frame, against protobuf-net alone on the same
 * payload. Setup builds both coders and encodes once, which leaves in buffer the frame, and in
 * frameLength its size, that the decoding benchmarks read. In a frame the payload starts at byte
 * 6, so the baselines skip 6 bytes.
 */
using battlelogic.clientframework;
using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Configs;
using ProtoBuf;
using ProtoBuf.Meta;
using zorv.codec;
using zorv.utils;

namespace Benchmarks.Framework.Services;

/// <summary>A battle message in a frame against the serialiser alone.</summary>
[MemoryDiagnoser]
[GroupBenchmarksBy(BenchmarkLogicalGroupRule.ByCategory)]
public class FrameBenchmarks
{
    private readonly byte[] buffer = new byte[4096];
    /// <summary>
    /// Unit 3, for example, has Id 3, X 4.5, Y -3 and the name "unit 3".
    /// </summary>
    private readonly State message = new()
    {
        Tick = 12345,
        Units = [.. Enumerable.Range(0, 10).Select(i => new Unit { Id = i, X = i * 1.5f, Y = -i, Name = $"unit {i}" })],
    };

    private BattleProtobufEncoder encoder = null!;
    private BattleProtobufDecoder decoder = null!;
    private int frameLength;

    [GlobalSetup]
    public void Setup()
    {
        var pool = new ByteBufferPool(4096, 4);
        var schema = new ProtobufNetSchema(1, typeof(State), null);
        // The encoder finds the schema by the message's type, the decoder by the number 1.
        encoder = new BattleProtobufEncoder(new() { [typeof(State)] = schema }, pool);
        decoder = new BattleProtobufDecoder(new() { [1] = schema }, pool);
        EncodeFrame();
    }

    [Benchmark(Baseline = true)]
    [BenchmarkCategory("Encode")]
    public long Serialize()
    {
        // A stream over an array can't grow: a message of more than 4090 bytes would throw.
        var stream = new MemoryStream(buffer, 6, buffer.Length - 6);
        RuntimeTypeModel.Default.Serialize(stream, message);
        return stream.Position;
    }

    [Benchmark]
    [BenchmarkCategory("Encode")]
    public int EncodeFrame()
    {
        // A new writer starts at 0, so its position at the end is the length of the frame.
        var writer = new ByteBufferWriterLE(buffer);
        encoder.Encode(message, writer);
        return frameLength = writer.Position;
    }

    [Benchmark(Baseline = true)]
    [BenchmarkCategory("Decode")]
    public object Deserialize() =>
        RuntimeTypeModel.Default.Deserialize(new MemoryStream(buffer, 6, frameLength - 6), null, typeof(State));

    [Benchmark]
    [BenchmarkCategory("Decode")]
    public object? DecodeFrame() => decoder.Decode(new ByteBufferReaderLE(buffer, 0, frameLength));

    [ProtoContract]
    public class State
    {
        [ProtoMember(1)]
        public int Tick { get; set; }

        [ProtoMember(2)]
        public List<Unit> Units { get; set; } = [];
    }

    [ProtoContract]
    public class Unit
    {
        [ProtoMember(1)]
        public int Id { get; set; }

        [ProtoMember(2)]
        public float X { get; set; }

        [ProtoMember(3)]
        public float Y { get; set; }

        [ProtoMember(4)]
        public string Name { get; set; } = "";
    }
}
