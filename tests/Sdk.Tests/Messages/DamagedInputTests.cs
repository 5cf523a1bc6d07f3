/*
 * Feeds broken input to the message decoders and checks that they fail only in expected ways and
 * without large allocations. Random messages are encoded, altered by Damage and read once from
 * bytes and once from a stream, and Outcome turns each result or fault into text so that the two
 * can be compared.
 */
using System.Reflection;
using Tavu;
using Tavu.ProtocolBuffers;
using Tavu.Scheme;

namespace Sdk.Tests.Messages;

public class DamagedInputTests
{
    private static readonly string[] messageNames =
        ["BaseAttrib", "ClubData", "MailItem", "WirePacket", "OnChatEvent", "KeyConfig", "ChronoQueryRankReply"];

    /// <summary>Whatever arrives, bytes and streams read the same or fail the same, and only in the known ways.</summary>
    [Fact]
    public void DamageGivesOnlyDecodingFaultsAndTheSameFromBytesAndStreams()
    {
        // The fixed seed makes the same damage in each run, so a failure can be repeated.
        var random = new Random(20);
        int failures = 0;
        foreach (Type type in messageNames.Select(name => MessageCodec.Lookup(name)!))
        {
            // The serializer is found by the name of its message class and called by reflection,
            // so its faults arrive wrapped in a TargetInvocationException, which Outcome unwraps.
            MethodInfo fromStream = typeof(MessageCodec).Assembly.GetType($"{type.FullName}Serializer")!
                .GetMethod("DeserializeFrom", BindingFlags.Public | BindingFlags.Static)!;
            for (int seed = 0; seed < 500; seed++)
            {
                byte[] data = Damage(MessageCodec.Encode(new RandomMessage(seed).Fill(type))!, random);
                string read = Outcome(() => MessageCodec.Decode(type, data)!);
                Assert.Equal(read, Outcome(() => fromStream.Invoke(null, [new MemoryStream(data)])!));
                // A message read well is a JSON object and starts with a brace, while a fault
                // starts with the name of its exception.
                failures += read[0] == '{' ? 0 : 1;
            }
        }

        Assert.True(failures > 300, "the damage was too small to show anything");
    }

    [Fact]
    public void ALengthThatLiesTakesNoMemory()
    {
        // Field 2 announces 2^31 - 1 bytes (the five bytes FF FF FF FF 07), but a single byte
        // follows.
        byte[] twoGigabytes = [0x12, 0xFF, 0xFF, 0xFF, 0xFF, 0x07, 0x61];
        long before = GC.GetAllocatedBytesForCurrentThread();

        Assert.Throws<ProtocolBufferException>(() => MessageSerializer.Deserialize(twoGigabytes));
        Assert.Throws<ProtocolBufferException>(() => MessageSerializer.DeserializeFrom(new MemoryStream(twoGigabytes)));
        Assert.Throws<ProtocolBufferException>(() =>
            MessageSerializer.DeserializeFrom(new StreamRead(new OneWayStream(twoGigabytes))));
        var key = new Key(2, Wire.LengthDelimited);
        // The key is passed separately here, so the input starts at the length.
        Assert.Throws<ProtocolBufferException>(() =>
            ProtocolParser.ReadValueBytes(new OneWayStream(twoGigabytes[1..]), key));

        // The counter includes memory that was already collected, so a large buffer would show
        // even if it was dropped at once.
        Assert.True(GC.GetAllocatedBytesForCurrentThread() - before < 1_000_000);
    }

    /// <summary>
    /// Makes one to three edits: overwrite, insert, remove, or cut off everything from a place on.
    /// It stops early once nothing is left, since no place could be chosen then. An overwrite may
    /// hit the same value, so some data comes back unharmed.
    /// </summary>
    private static byte[] Damage(byte[] data, Random random)
    {
        List<byte> damaged = data.ToList();
        for (int i = random.Next(1, 4); i > 0 && damaged.Count > 0; i--)
        {
            int place = random.Next(damaged.Count);
            switch (random.Next(4))
            {
                case 0:
                    damaged[place] = (byte)random.Next(256);
                    break;
                case 1:
                    damaged.Insert(place, (byte)random.Next(256));
                    break;
                case 2:
                    damaged.RemoveAt(place);
                    break;
                default:
                    damaged.RemoveRange(place, damaged.Count - place);
                    break;
            }
        }

        return [.. damaged];
    }

    private static string Outcome(Func<object> read)
    {
        try
        {
            return JsonUtils.SerializeObject(read());
        }
        catch (Exception fault)
        {
            fault = fault is TargetInvocationException { InnerException: { } inner } ? inner : fault;
            // Any other exception fails the test right here. The message becomes part of the
            // outcome, so bytes and streams must also agree on the wording.
            Assert.True(fault is ProtocolBufferException or IOException or NotImplementedException, fault.ToString());
            return $"{fault.GetType().Name}: {fault.Message}";
        }
    }
}
