/*
 * Walks the descriptors of the messages and checks two things about lists: the memory that
 * decoding takes, and the result when the same fields come several times. WaysToAList builds the
 * inputs from nested calls of Block, Repeat makes them longer and Allocated measures the decoding.
 * Witness provides the standard Protobuf reading that serves as the reference.
 */
using Google.Protobuf;
using Google.Protobuf.Reflection;
using MessageCodec = Tavu.Scheme.MessageCodec;

namespace Sdk.Tests.Messages;

/// <summary>
/// Repeats the smallest input that reaches a list, for every way down to one: that makes long lists, lists in lists with the same
/// number, and records that come again and again and are merged.
/// </summary>
public class ProportionTests
{
    [Fact]
    public void WhatIsAllocatedGrowsInProportionToTheInput()
    {
        var faults = new List<string>();
        foreach (MessageDescriptor message in Witness.Messages)
        {
            foreach ((string path, byte[] field) in WaysToAList(message))
            {
                long few = Allocated(message.Name, Repeat(field, 64));

                // A single reading is now and then too high; real growth shows in both.
                byte[] input = Repeat(field, 8 * 64);
                long many = Math.Min(Allocated(message.Name, input), Allocated(message.Name, input));
                // Eight times the input may take up to ten times the memory. Copying the whole
                // list for each new element would come to nearly 64 times for long lists.
                if (many > 10 * few)
                {
                    faults.Add($"{message.Name}.{path}: {few} bytes, then {many}");
                }
            }
        }

        Assert.True(faults.Count == 0, $"{faults.Count} faults, such as {faults.FirstOrDefault()}");
    }

    [Fact]
    public void MergedListsHoldWhatStandardProtobufReads()
    {
        var random = new RandomMessage(1);
        foreach (MessageDescriptor message in Witness.Messages)
        {
            Type type = MessageCodec.Lookup(message.Name)!;
            // Three encoded messages in a row are one valid input: Protobuf merges them, so lists
            // are joined and later single values win.
            byte[] data = [.. Enumerable.Range(0, 3).SelectMany(_ => MessageCodec.Encode(random.Fill(type))!)];
            object? fromStream = type.Assembly.GetType($"{type.FullName}Serializer")!.GetMethod("DeserializeFrom")!
                .Invoke(null, [new MemoryStream(data)]);
            IMessage expected = Witness.Parse(message.Name, data);
            Assert.Equal(expected, Witness.Copy(MessageCodec.Decode(type, data)!));
            Assert.Equal(expected, Witness.Copy(fromStream!));
        }
    }

    /// <summary>
    /// Yields each repeated field and then goes down into each message field, repeated or not,
    /// wrapping the inner bytes in the outer field. The path joins the names with dots. The message
    /// types must not contain themselves, or the walk would not end.
    /// </summary>
    private static IEnumerable<(string Path, byte[] Field)> WaysToAList(MessageDescriptor message)
    {
        foreach (FieldDescriptor field in message.Fields.InDeclarationOrder())
        {
            if (field.IsRepeated)
            {
                // An empty block already adds one empty message or string. For numbers it would be
                // a packed list without elements, so a single byte 1 is used.
                yield return (field.Name, Block(field, field.FieldType is FieldType.Message or FieldType.String ? [] : [1]));
            }

            if (field.FieldType == FieldType.Message)
            {
                foreach ((string path, byte[] inner) in WaysToAList(field.MessageType))
                {
                    yield return ($"{field.Name}.{path}", Block(field, inner));
                }
            }
        }
    }

    /// <summary>
    /// Writes key, length and value. An empty value in field 1 gives 0A 00, and wrapping that in
    /// field 2 gives 12 02 0A 00.
    /// </summary>
    private static byte[] Block(FieldDescriptor field, byte[] value)
    {
        var data = new MemoryStream();
        // The output buffers its bytes and must be disposed before ToArray is called. MemoryStream
        // still allows ToArray after it has been closed.
        using (var output = new CodedOutputStream(data))
        {
            output.WriteTag(field.FieldNumber, WireFormat.WireType.LengthDelimited);
            output.WriteBytes(ByteString.CopyFrom(value));
        }

        return data.ToArray();
    }

    private static byte[] Repeat(byte[] field, int count) => [.. Enumerable.Repeat(field, count).SelectMany(bytes => bytes)];

    /// <summary>
    /// Counts the memory of this thread alone, so tests running on other threads don't disturb the
    /// number.
    /// </summary>
    private static long Allocated(string name, byte[] data)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        MessageCodec.Decode(name, data);
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
