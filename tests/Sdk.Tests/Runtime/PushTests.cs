/*
 * Pushes events from the local server to a connected WebSocketServiceInvoker and checks when
 * handlers run, what they are given and what is logged when a push is no good. The tests connect
 * one client, register handlers with On, send through the gateway and then call Until, which keeps
 * the client going until the handler has run. Push builds the frames by hand, so that a test can
 * choose the name, the bytes and the protocol separately. The last test needs no connection: it
 * calls Fire on the invoker directly.
 */
using System.Text;
using Engine.Net;
using Tavu;
using Tavu.Scheme;

namespace Sdk.Tests.Runtime;

public sealed class PushTests : BackendTest
{
    private static readonly OnChatEvent chatEvent = new() { Sid = 5 };

    /// <summary>
    /// A JSON push is handled in the very update that it arrives in, a Protobuf push one update
    /// later.
    /// </summary>
    [Theory]
    [InlineData(Protocol.Json, 0)]
    [InlineData(Protocol.Protobuf, 1)]
    public void AHandlerRunsSoManyUpdatesAfterArrival(Protocol protocol, int later)
    {
        ArrivalProbe invoker = Connect(new ArrivalProbe());
        // Stays at -1 until the handler runs, which is what the wait below looks for.
        int delivered = -1;
        invoker.On<OnChatEvent>(_ => delivered = invoker.Updates);
        Server.Gateway.Push(chatEvent, protocol);
        // Forgets the arrivals seen while connecting, so that the difference below is measured
        // from this push.
        invoker.Arrived = -1;
        Until(invoker, () => delivered >= 0);
        Assert.Equal(later, delivered - invoker.Arrived);
    }

    [Theory]
    [InlineData(Protocol.Json)]
    [InlineData(Protocol.Protobuf)]
    public void AHandlerGetsTheFormThatItTakes(Protocol protocol)
    {
        WebSocketServiceInvoker invoker = Connect(new WebSocketServiceInvoker());
        var got = new List<object?>();
        byte[] encoded = MessageCodec.Encode(chatEvent)!;
        // For Protobuf the expected text is made from the decoded message, so that whatever the
        // round trip changes is expected too.
        string json = JsonUtils.SerializeObject(protocol == Protocol.Json ? chatEvent : MessageCodec.Decode<OnChatEvent>(encoded));
        byte[] bytes = protocol == Protocol.Json ? Encoding.UTF8.GetBytes(json) : encoded;

        // Registered without a name, yet pushed and removed under the type's name: that is the
        // name the generic form uses.
        Deliver(() => invoker.On<OnChatEvent>(got.Add), nameof(OnChatEvent));
        Deliver(() => invoker.On<IMessage>(nameof(OnChatEvent), got.Add), nameof(OnChatEvent));
        Deliver(() => invoker.On<object>(nameof(OnChatEvent), got.Add), nameof(OnChatEvent));
        Assert.All(got, payload => Assert.Equal(5, Assert.IsType<OnChatEvent>(payload).Sid));
        got.Clear();

        // Byte handlers get the data untouched and text handlers get JSON. For a name without a
        // known type, object means the raw bytes, and a Protobuf push has no text to give but an
        // empty one.
        Deliver(() => invoker.On<byte[]>(nameof(OnChatEvent), got.Add), nameof(OnChatEvent));
        Deliver(() => invoker.On(nameof(OnChatEvent), got.Add), nameof(OnChatEvent));
        Deliver(() => invoker.On<object>("OnUnknown", got.Add), "OnUnknown");
        Deliver(() => invoker.On("OnUnknown", got.Add), "OnUnknown");
        Assert.Equal([bytes, json, bytes, protocol == Protocol.Json ? json : ""], got);

        // Removes the handler after each delivery, because a name takes only one and the next
        // registration would throw. Waiting for the count to grow keeps the payloads in the order
        // of the calls.
        void Deliver(Action register, string name)
        {
            int count = got.Count;
            register();
            Push(name, bytes, protocol);
            Until(invoker, () => got.Count > count);
            Assert.True(invoker.Off(name));
        }
    }

    [Fact]
    public void BadPushesAreLoggedAndCostNothing()
    {
        WebSocketServiceInvoker invoker = Connect(new WebSocketServiceInvoker());
        int got = 0;
        invoker.On<OnChatEvent>(_ => got++);
        invoker.On<int>("OnNumber", _ => got++);

        Push("OnNumber", [1], Protocol.Json);
        Push("", [1], Protocol.Protobuf);
        Push("OnStranger", "{}"u8.ToArray(), Protocol.Json);
        Push("OnStranger", [1], Protocol.Protobuf);
        Push(nameof(OnChatEvent), "{"u8.ToArray(), Protocol.Json);
        Push(nameof(OnChatEvent), [0xFF], Protocol.Protobuf);
        Server.Gateway.Connections.Single().Send(new WebSocketMessage([], IsText: false));
        // The only good push goes last on the same connection, so once it is handled the bad ones
        // before it have been dealt with, and the connection has outlived them.
        Server.Gateway.Push(chatEvent);
        Until(invoker, () => got > 0);

        Assert.Equal(1, got);
        // Seven bad pushes make eight lines: the Protobuf push of an unknown type is reported once
        // for its type and once more as unwatched.
        string[] expected =
        [
            "websocket callback on-message: catch exception: invalid event paramType: System.Int32",
            "received protobuf push without data type, ignored",
            "ignore unwatched event: OnStranger, rawJson: {}",
            "received protobuf push with unknown data type: OnStranger",
            "ignore unwatched event: OnStranger, rawJson: ",
            "websocket callback on-message: catch exception: Unexpected end",
            "websocket callback on-message: catch exception: ",
            "websocket callback on-message: catch exception: ",
        ];
        // Looks only at the last lines and cuts each to the length of its expected start, so the
        // wording of exceptions from the parsers is left open.
        Assert.Equal(expected, Log[^expected.Length..].Zip(expected, (line, start) => line[..Math.Min(start.Length, line.Length)]));
    }

    [Fact]
    public void HandlersAreOnePerName()
    {
        var invoker = new WebSocketServiceInvoker { Logger = Log.Add };
        var got = new List<string>();
        invoker.On("name", text => got.Add("first " + text));
        Assert.Equal(
            "duplicate event: name",
            Assert.ThrowsAny<Exception>(() => invoker.On("name", text => got.Add("second " + text))).Message);
        invoker.Fire("name", "text");
        // Called directly, Fire lets the wrong payload type surface as an exception; for a push
        // from the server, such failures end up in the log.
        Assert.Throws<InvalidCastException>(() => invoker.Fire("name", 1));
        Assert.True(invoker.Off("name"));
        Assert.False(invoker.Off("name"));
        invoker.Fire("name", "text");

        Assert.Equal(["first text"], got);
        // Neither the refused second handler nor the second Off leaves a line.
        Assert.Equal(["add watch event: name", "remove watch event: name", "ignore unwatch event: name"], Log);
    }

    /// <summary>
    /// Wraps the data as the gateway would: a text frame with the envelope in a JSON response, or a
    /// binary frame with the encoded envelope in a wire response. Single throws unless exactly one
    /// client is connected.
    /// </summary>
    private void Push(string name, byte[] data, Protocol protocol)
    {
        var envelope = new Message { DataType = name, DataBytes = data };
        Server.Gateway.Connections.Single().Send(protocol == Protocol.Json
            ? new WebSocketMessage(Encoding.UTF8.GetBytes(JsonUtils.SerializeObject(new Response<Message> { RawData = envelope })), true)
            : new WebSocketMessage(
                WireResponseSerializer.SerializeToBytes(new WireResponse { Data = MessageCodec.Encode(envelope) }), false));
    }
}
