using System.Net.WebSockets;
using System.Text;
using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Configs;
using DevServer;
using Tavu;
using Tavu.Scheme;

namespace Benchmarks.Runtime;

/// <summary>Calls over loopback, against a bare socket that exchanges the same bytes with the same server.</summary>
[MemoryDiagnoser]
[GroupBenchmarksBy(BenchmarkLogicalGroupRule.ByCategory, BenchmarkLogicalGroupRule.ByParams)]
[CategoriesColumn]
public class CallBenchmarks
{
    private const int Calls = 10_000;

    private static readonly GetBotArgs args = new() { BotId = 7 };

    private readonly WebSocketServiceInvoker invoker = new();
    private readonly ClientWebSocket socket = new();
    private readonly byte[] buffer = new byte[4096];
    private LocalServer server = null!;

    [Params(1, 64)]
    public int InFlight { get; set; }

    [GlobalSetup]
    public async Task Connect()
    {
        server = await CannedGateway.Start();
        string address = server.Address.Replace("http", "ws") + "/canned";
        await socket.ConnectAsync(new Uri(address), default);
        invoker.Attach(address, "token");
        while (invoker.State != ConnState.Opened)
        {
            invoker.Update(0);
        }
    }

    [GlobalCleanup]
    public async Task Disconnect()
    {
        invoker.Close();
        socket.Dispose();
        await server.DisposeAsync();
    }

    [Benchmark(Baseline = true, OperationsPerInvoke = Calls)]
    [BenchmarkCategory("JSON")]
    public Task JsonEcho() => Echo(
        Encoding.UTF8.GetBytes(JsonUtils.SerializeObject(
            new WebSocketServiceInvoker.WsPacket<GetBotArgs> { Path = CannedGateway.Route, RequestID = 1000, Data = args })),
        WebSocketMessageType.Text);

    [Benchmark(OperationsPerInvoke = Calls)]
    [BenchmarkCategory("JSON")]
    public void JsonCalls() => Call(Protocol.Json);

    [Benchmark(Baseline = true, OperationsPerInvoke = Calls)]
    [BenchmarkCategory("protobuf")]
    public Task ProtobufEcho() => Echo(ProtobufRequest(), WebSocketMessageType.Binary);

    /// <summary>
    /// The bare socket again, but its replies are taken by the calling thread as the SDK's are: what this costs more than
    /// the echo is the price of callbacks on the caller's own thread.
    /// </summary>
    [Benchmark(OperationsPerInvoke = Calls)]
    [BenchmarkCategory("protobuf")]
    public void ProtobufEchoOnOneThread()
    {
        byte[] request = ProtobufRequest();
        for (int i = 0; i < InFlight; i++)
        {
            Send();
        }

        for (int received = 1; received <= Calls; received++)
        {
            ValueTask<ValueWebSocketReceiveResult> reply = socket.ReceiveAsync(buffer.AsMemory(), default);
            while (!reply.IsCompleted)
            {
                Thread.Yield();
            }

            reply.GetAwaiter().GetResult();
            if (received <= Calls - InFlight)
            {
                Send();
            }
        }

        void Send() => socket.SendAsync(request, WebSocketMessageType.Binary, true, default).GetAwaiter().GetResult();
    }

    [Benchmark(OperationsPerInvoke = Calls)]
    [BenchmarkCategory("protobuf")]
    public void ProtobufCalls() => Call(Protocol.Protobuf);

    private static byte[] ProtobufRequest() => WirePacketSerializer.SerializeToBytes(
        new WirePacket { Path = CannedGateway.Route, RequestID = 1000, Data = MessageCodec.Encode(args) });

    private async Task Echo(byte[] request, WebSocketMessageType type)
    {
        for (int i = 0; i < InFlight; i++)
        {
            await socket.SendAsync(request.AsMemory(), type, true, default);
        }

        for (int received = 1; received <= Calls; received++)
        {
            await socket.ReceiveAsync(buffer.AsMemory(), default);
            if (received <= Calls - InFlight)
            {
                await socket.SendAsync(request.AsMemory(), type, true, default);
            }
        }
    }

    private void Call(Protocol protocol)
    {
        invoker.Protocol = protocol;
        int made = 0;
        int answered = 0;
        for (int i = 0; i < InFlight; i++)
        {
            Next();
        }

        while (answered < Calls)
        {
            int before = answered;
            invoker.Update(0);
            if (answered == before)
            {
                // A frame loop sleeps here; one that only spins takes the processor from the socket.
                Thread.Yield();
            }
        }

        void Next()
        {
            made++;
            invoker.CallAsync<GetBotReply>(CannedGateway.Route, args, Answered, null);
        }

        void Answered(Response<GetBotReply> response)
        {
            if (response.Data!.Bot!.BotId != 7)
            {
                throw new InvalidOperationException("wrong reply");
            }

            answered++;
            if (made < Calls)
            {
                Next();
            }
        }
    }
}
