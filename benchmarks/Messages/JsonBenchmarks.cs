/*
 * Writes and reads each sample message with both libraries. The base class picks the message by
 * name and prepares its JSON with JsonUtils, so both readers get the same text; writing and
 * reading are separate classes, each with its own baseline.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using BenchmarkDotNet.Attributes;
using Tavu;

namespace Benchmarks.Messages;

/// <summary>The SDK's JSON against System.Text.Json on the same objects.</summary>
[MemoryDiagnoser]
[HideColumns("Error", "StdDev", "RatioSD", "Gen0", "Gen1", "Gen2")]
public abstract class JsonBenchmarks
{
    private protected static readonly JsonSerializerOptions Options = new(JsonSerializerDefaults.Web)
    {
        NumberHandling = JsonNumberHandling.AllowReadingFromString,
    };

    private protected IMessage message = null!;
    private protected string json = "";

    [Params("HandshakeAck", "OnChatEvent", "ClubData")]
    public string Message { get; set; } = "";

    [GlobalSetup]
    public void Setup()
    {
        // The name must be a key of Samples.ByName, or this throws.
        message = Samples.ByName[Message];
        json = JsonUtils.SerializeObject(message);
    }
}

public class JsonWriting : JsonBenchmarks
{
    /// <summary>
    /// The runtime type is given because the static type, IMessage, would limit the output to the
    /// interface's members.
    /// </summary>
    [Benchmark(Baseline = true)]
    public string SystemTextJson() => JsonSerializer.Serialize(message, message.GetType(), Options);

    [Benchmark]
    public string Ours() => JsonUtils.SerializeObject(message);
}

public class JsonReading : JsonBenchmarks
{
    [Benchmark(Baseline = true)]
    public object? SystemTextJson() => JsonSerializer.Deserialize(json, message.GetType(), Options);

    [Benchmark]
    public object? Ours() => JsonUtils.DeserializeObject(json, message.GetType());
}
