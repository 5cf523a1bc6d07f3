/*
 * Runs each message type through MessageCodec and JSON and uses Witness as the judge.
 * ForEachMessage fills an instance of every type per round with RandomMessage and passes it to the
 * check of the test. Results are compared as Witness copies, because the generated classes compare
 * field by field.
 */
using Google.Protobuf;
using Tavu;
using Tavu.Scheme;

namespace Sdk.Tests.Messages;

/// <summary>Every message, filled at random, against standard protobuf with the same schema.</summary>
public class WitnessTests
{
    private const int Rounds = 3;

    private static readonly Type[] messageTypes = typeof(MessageCodec).Assembly.GetTypes()
        .Where(type => type.IsClass && typeof(Tavu.IMessage).IsAssignableFrom(type))
        .ToArray();

    [Fact]
    public void StandardProtobufReadsWhatWeWrite() =>
        ForEachMessage(message =>
            Assert.Equal(Witness.Copy(message), Witness.Parse(message.GetType().Name, MessageCodec.Encode(message)!)));

    [Fact]
    public void WeReadWhatStandardProtobufWrites() =>
        ForEachMessage(message =>
        {
            Google.Protobuf.IMessage copy = Witness.Copy(message);
            object read = MessageCodec.Decode(message.GetType(), copy.ToByteArray())!;
            // What was decoded is copied over as well, so both sides are the same generated type.
            Assert.Equal(copy, Witness.Copy(read));
        });

    [Fact]
    public void JsonBringsEveryMessageBack() =>
        ForEachMessage(message =>
        {
            object read = JsonUtils.DeserializeObject(JsonUtils.SerializeObject(message), message.GetType())!;
            Assert.Equal(Witness.Copy(message), Witness.Copy(read));
        });

    private static void ForEachMessage(Action<object> check)
    {
        // Without a fixed count, a filter that found no types would let the tests pass with
        // nothing checked. The number has to follow when messages are added or removed.
        Assert.Equal(1355, messageTypes.Length);
        for (int seed = 0; seed < Rounds; seed++)
        {
            // One generator serves the whole round, so a message depends on the types before it,
            // and repeating a failure takes the round from its start.
            var random = new RandomMessage(seed);
            foreach (Type type in messageTypes)
            {
                object message = random.Fill(type);
                try
                {
                    check(message);
                }
                catch (Exception fault)
                {
                    // An assertion alone would not tell which of the thousands of messages failed.
                    throw new InvalidOperationException($"{type.Name}, seed {seed}: {fault.Message}", fault);
                }
            }
        }
    }
}
