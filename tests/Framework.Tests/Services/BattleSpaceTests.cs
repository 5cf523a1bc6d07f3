/*
 * Runs a client battle space against a server over a loopback socket, and checks how message
 * handlers are collected and looked up. A command goes through the space into the client's socket,
 * the server's callback answers it, and ticking the space brings the answer to the registered
 * processors. TcpNetClient plays both ends and reads its socket only in Tick, so the test waits by
 * ticking until an expected log line turns up.
 */
using System.Net;
using System.Net.Sockets;
using battlelogic.clientframework;
using Framework.Tests.Services.Messages;
using zorv.codec;
using zorv.exception;
using zorv.framework;
using zorv.utils;

namespace Framework.Tests.Services;

public class BattleSpaceTests
{
    /// <summary>
    /// An upper bound only: SpinUntil returns as soon as its condition holds, so a passing run
    /// doesn't wait this long.
    /// </summary>
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(60);

    [Fact]
    public void ABattleReachesItsServerAndHearsFromIt()
    {
        // Port 0 lets the system pick a free port, so the client must take its address from
        // LocalEndpoint after Start.
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        using var client = new TcpNetClient((IPEndPoint)listener.LocalEndpoint);
        var processors = new MsgProcessors();
        var handler = new Handler();
        foreach ((Type msgType, MethodCaller caller) in ServerMsgAttribute.CollectMethod(handler))
        {
            processors.RegisterMsgProcessor(msgType, msg => caller.Call(msg));
        }

        var space = new ClientBattleSpaceStateSync(processors);
        BeanInitializer life = LogicBeanBuilder.BuildLogicStateSync([space, client]).GetBean<BeanInitializer>()!;
        life.Init();
        // Connect can return before the server accepts, because a listening socket completes
        // connections into its backlog. That lets one thread play both ends.
        client.Connect();
        using var server = new TcpNetClient(listener.AcceptTcpClient());
        server.MsgCallback = msg =>
        {
            // A server that answers a move, and then says something that nobody handles.
            server.Send(new Moved { Unit = ((Move)msg).Unit });
            // The client has no processor for Move, so this echo makes it log the warning. It
            // follows Moved on the same stream, so once the warning is there the answer has been
            // handled too.
            server.Send(msg);
        };

        bool TickUntil(Func<bool> condition) => SpinWait.SpinUntil(
            () =>
            {
                // The client isn't ticked here, so its answers arrive only if the space ticks it.
                server.Tick(1);
                space.Tick(1);
                return condition();
            },
            patience);

        space.WriteCommand(new Move { Unit = 5, Path = new byte[500] });
        string type = $"type={typeof(Move).FullName}";
        Assert.True(TickUntil(() => LogRecorder.Find($"Warn {type} @desc=missing message processor").Length == 1));
        Assert.Equal([5], handler.Moved);

        life.Uninit();
        space.WriteCommand(new Move { Unit = 6 });
        Assert.True(TickUntil(() => LogRecorder.Find($"Error {type} @desc=discard net command").Length == 1));
        Assert.Equal([5], handler.Moved);
    }

    [Fact]
    public void HandlersAreFoundByExactlyTheirMessage()
    {
        // LoudPing derives from Ping and is still not handled, so the lookup goes by the exact
        // runtime type. A second processor for one type is refused rather than replacing the
        // first.
        var processors = new MsgProcessors();
        processors.RegisterMsgProcessor(typeof(Ping), _ => { });
        Assert.True(processors.ProcessMsg(new Ping()));
        Assert.False(processors.ProcessMsg(new LoudPing()));
        Assert.Throws<ArgumentException>(() => processors.RegisterMsgProcessor(typeof(Ping), _ => { }));
        Assert.Empty(ClientMsgAttribute.CollectMethod(new Handler()));
        Assert.Equal(
            $"client msg attribute method format error {typeof(WrongHandler).FullName}.On",
            Assert.Throws<NerithException>(() => ClientMsgAttribute.CollectMethod(new WrongHandler())).Message);
    }

    /// <summary>
    /// Only the base method carries the mark, and it throws. Collecting must therefore find an
    /// inherited, protected method, and calling it must reach the override.
    /// </summary>
    private class HandlerBase
    {
        public List<int> Moved { get; } = [];

        [ServerMsg]
        protected virtual void OnMoved(Moved msg) => throw new NotSupportedException();
    }

    private class Handler : HandlerBase
    {
        protected override void OnMoved(Moved msg) => Moved.Add(msg.Unit);
    }

    private class WrongHandler
    {
        /// <summary>
        /// The second parameter is what makes the format wrong, since a handler takes just the
        /// message.
        /// </summary>
        [ClientMsg]
        public void On(Move move, int ms) => _ = (move, ms);
    }

    /// <summary>Frames over a socket, read whenever it is ticked.</summary>
    private sealed class TcpNetClient(TcpClient tcp, IPEndPoint? server = null) : INetClient, IDisposable
    {
        /// <summary>
        /// Both ends share these schemas: the encoder looks them up by message type, the decoder by
        /// the ids 1 and 2.
        /// </summary>
        private static readonly IProtoSchema[] schemas =
            [new ProtobufNetSchema(1, typeof(Move), null), new ProtobufNetSchema(2, typeof(Moved), null)];

        private static readonly ByteBufferPool pool = new(4096, 4);

        private readonly BattleProtobufEncoder encoder =
            new(schemas.ToDictionary(schema => schema.Clz), pool) { CompressSizeLimit = 100 };

        private readonly BattleProtobufDecoder decoder = new(schemas.ToDictionary(schema => schema.Id), pool);
        private readonly byte[] received = new byte[4096];
        /// <summary>
        /// The number of bytes in received that are read but not yet decoded; they start at index
        /// 0.
        /// </summary>
        private int end;

        public TcpNetClient(IPEndPoint server)
            : this(new TcpClient(), server)
        {
        }

        public OnNetMsg? MsgCallback { get; set; }

        public OnNetEvent? EventCallback { get; set; }

        public bool Connected => tcp.Connected;

        /// <summary>
        /// Works only on a client made with an endpoint; one made from an accepted connection has
        /// none and is connected already.
        /// </summary>
        public void Connect() => tcp.Connect(server!);

        public void Close() => tcp.Close();

        public void Dispose() => Close();

        public void Send(object msg)
        {
            var writer = new ByteBufferWriterBE(new byte[4096]);
            encoder.Encode(msg, writer);
            tcp.GetStream().Write(writer.ToArray());
        }

        public void Tick(int ms)
        {
            // Read would block on an empty socket, so it is called only when bytes are waiting.
            if (tcp.Available > 0)
            {
                end += tcp.GetStream().Read(received, end, received.Length - end);
            }

            // One read may hold several frames or a part of one, so frames are decoded until the
            // decoder returns null.
            var reader = new ByteBufferReaderBE(received, 0, end);
            while (decoder.Decode(reader) is { } message)
            {
                MsgCallback!(message);
            }

            // Keeps the start of an unfinished frame for the next tick. With 300 bytes held and
            // 260 decoded, the last 40 move to the front and end becomes 40.
            end -= reader.Position;
            Array.Copy(received, reader.Position, received, 0, end);
        }
    }
}
