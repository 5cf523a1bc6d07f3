/*
 * Checks the registry behind MessageCodec, which finds a message by class or by name and encodes
 * or decodes it. Missing data, unknown names and unknown classes are treated differently, and the
 * tests fix which of them give null and which raise an error.
 */
using Tavu.Scheme;

namespace Sdk.Tests.Messages;

public class MessageCodecTests
{
    [Fact]
    public void MessagesAreFoundByClassAndByExactName()
    {
        Assert.Equal(typeof(WirePacket), MessageCodec.Lookup("WirePacket"));
        // The name must be the bare class name in its exact case. Anything else gives null and no
        // error.
        Assert.Null(MessageCodec.Lookup("wirepacket"));
        Assert.Null(MessageCodec.Lookup("Tavu.Scheme.WirePacket"));
        Assert.Null(MessageCodec.Lookup(""));
        Assert.Null(MessageCodec.Lookup(null));

        byte[]? data = MessageCodec.Encode(new CloseMessage { Code = 7 });
        Assert.Equal(7, ((CloseMessage)MessageCodec.Decode(typeof(CloseMessage), data)!).Code);
        Assert.Equal(7, ((CloseMessage)MessageCodec.Decode("CloseMessage", data)!).Code);
        Assert.Equal(7, MessageCodec.Decode<CloseMessage>(data)!.Code);
    }

    [Fact]
    public void NothingGivesNothing()
    {
        Assert.Null(MessageCodec.Encode(null));
        // Missing data is noticed before the class is looked up. The same call with an empty array
        // raises an error, as the next test shows.
        Assert.Null(MessageCodec.Decode(typeof(string), null));
        Assert.Null(MessageCodec.Decode<string>(null));
        Assert.Null(MessageCodec.Decode("CloseMessage", null));
        // An unknown name gives null even when there is data, unlike an unknown class.
        Assert.Null(MessageCodec.Decode("NoSuchMessage", []));
        Assert.Null(MessageCodec.Decode((string?)null, []));
    }

    [Fact]
    public void UnknownClassesAreRefusedAlsoDerivedOnes()
    {
        const string Refusal = "MessageCodec: unregistered message type: ";
        // Only the exact class counts. Derived is refused although its base class WirePacket is
        // registered.
        Assert.Equal(Refusal + typeof(Derived).FullName, Fault(() => MessageCodec.Encode(new Derived())));
        Assert.Equal(Refusal + "System.String", Fault(() => MessageCodec.Decode(typeof(string), [])));
        Assert.Equal(Refusal + "System.String", Fault(() => MessageCodec.Decode<string>([])));
        Assert.Throws<ArgumentNullException>(() => MessageCodec.Decode((Type)null!, []));
    }

    [Fact]
    public void RegisteredMessagesAreNeverReplaced()
    {
        Assert.Equal("MessageCodec: type already registered: Tavu.Scheme.WirePacket", Fault(() => Register(typeof(WirePacket))));
        // This is a different class with the same short name as a registered message, so the check
        // by class lets it pass and the check by name stops it.
        Assert.Equal(
            "MessageCodec: type name already registered: KeyValue",
            Fault(() => Register(typeof(Tavu.ProtocolBuffers.KeyValue))));
        // The refused call must leave the earlier entry in place.
        Assert.Equal(typeof(KeyValue), MessageCodec.Lookup("KeyValue"));
        Assert.Throws<ArgumentNullException>(() => Register(null!));

        static void Register(Type type) => MessageCodec.Register(type, _ => [], _ => new object());
    }

    private static string Fault(Action action) => Assert.Throws<InvalidOperationException>(action).Message;

    private sealed class Derived : WirePacket;
}
