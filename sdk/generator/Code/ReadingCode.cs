/*
 * Generates a message's Read method, one body for buffers and streams through its TReader
 * parameter. The generated code prepares strings and lists, loops over the keys up to the limit
 * and stores the lists after the loop. WriteCases fills both switches, the outer for keys of one
 * byte and the inner for longer ones; ReadField picks a field's statement, with ReadValue,
 * ReadMessage and ReadMapEntry supplying its parts. SerializerCode's generated methods call Read
 * and then reader.Merged?.Store().
 */
using Tavu.Generator.Schema;

namespace Tavu.Generator.Code;

/// <summary>The method that reads a message's fields, whatever they come from.</summary>
internal static class ReadingCode
{
    public static void Write(CodeText code, MessageType message)
    {
        code.Add($"internal static {message.Name} Read<TReader>(ref TReader reader, long limit, {message.Name} instance)");
        code.Open("    where TReader : struct, IWireReader, allows ref struct");
        foreach (Field field in message.Fields)
        {
            if (field.Presence == Presence.Plain && field.Type == ScalarType.String)
            {
                // Only null is replaced, so reading into an existing instance keeps a string that
                // the data doesn't mention.
                code.Add($"instance.{field.Property} ??= \"\";");
            }
            else if (field.Presence == Presence.Repeated)
            {
                code.Add($"var {List(field)} = new Elements<{field.ValueType}>();");
            }
        }

        code.Add("int first;");
        // A negative result ends the loop. Otherwise it is the key's first byte, which is the
        // whole key up to field 15: (15 << 3) | 2 is 122, while field 16 starts at 128 and needs a
        // second byte.
        code.Open("while ((first = reader.NextKey(limit)) >= 0)");
        code.Open("switch (first)");
        WriteCases(code, message.Fields.Where(field => field.Number <= WireKey.LastShortField));
        WriteLongKeys(code, message.Fields.Where(field => field.Number > WireKey.LastShortField).ToList());
        code.Close();
        code.Close();
        code.Add("");
        code.Add("WireLimit.Check(ref reader, limit);");
        foreach (Field field in message.Fields.Where(field => field.Presence == Presence.Repeated))
        {
            WriteStore(code, field);
        }

        code.Add("return instance;");
        code.Close();
    }

    private static string List(Field field) => $"{field.JsonName}List";

    /// <summary>
    /// A property that is still null takes the new array directly. One that already has elements,
    /// as when a message is read into an existing instance or occurs twice, is extended through
    /// reader.Merged, whose lambda assigns the joined array once Store runs.
    /// </summary>
    private static void WriteStore(CodeText code, Field field) => code.Add($$"""
        if (instance.{{field.Property}} is null)
        {
            instance.{{field.Property}} = {{List(field)}}.ToArray();
        }
        else if ({{List(field)}}.ToArray() is { } added)
        {
            (reader.Merged ??= new()).Append(
                instance, instance.{{field.Property}}, added, static (owner, all) => owner.{{field.Property}} = all);
        }

        """);

    /// <summary>Keys of two bytes and more, and everything that the message does not have.</summary>
    private static void WriteLongKeys(CodeText code, IReadOnlyList<Field> fields)
    {
        // LongKey completes a key whose first byte matched no case, and the full key is compared
        // again. Skip has to consume an unknown field's value, or the loop would take its bytes
        // for the next key.
        code.Open("default:");
        code.Add("var key = reader.LongKey(first);");
        if (fields.Count == 0)
        {
            code.Add("reader.Skip(key);");
        }
        else
        {
            code.Open("switch (key)");
            WriteCases(code, fields);
            WriteCase(code, "default", "reader.Skip(key);");
            code.Close();
        }

        code.Add("break;");
        code.Close();
    }

    private static void WriteCases(CodeText code, IEnumerable<Field> fields)
    {
        foreach (Field field in fields)
        {
            int key = WireKey.Of(field);
            WriteCase(code, $"case {key}", ReadField(field, key));
            // Packed fields are accepted in both layouts. Field 4 gets case 34, (4 << 3) | 2, for
            // a block of elements and case 32 for a single one; both add to the same list.
            if (field.IsPacked)
            {
                WriteCase(code, $"case {WireKey.OfElement(field)}", $"{List(field)}.AddVarint(ref reader);");
            }
        }
    }

    private static void WriteCase(CodeText code, string label, string statements)
    {
        code.Add($"{label}:");
        code.AddInner(statements);
        code.AddInner("break;");
    }

    private static string ReadField(Field field, int key)
    {
        string property = $"instance.{field.Property}";
        // The order matters: a map or repeated field may also have the type Message and must be
        // caught before the message case. A plain message is read into the instance already there,
        // so a second occurrence merges with the first, while other plain values are overwritten.
        return field.Presence switch
        {
            Presence.Map => ReadMapEntry(field, property),
            Presence.Repeated when field.IsPacked => $"{List(field)}.AddPacked(ref reader);",
            Presence.Repeated => $"""
                {List(field)}.Expect(ref reader, {WireKey.Bytes(key)}, limit);
                {List(field)}.Add({ReadValue(field.Type, field.TypeName)});
                """,
            _ when field.Type == ScalarType.Message =>
                $"{property} = {ReadMessage(field.TypeName!, $"{property} ?? new {field.TypeName}()")};",
            _ => $"{property} = {ReadValue(field.Type, field.TypeName)};",
        };
    }

    /// <summary>
    /// Negative numbers fill all 64 bits on the wire, so Int32 and Enum are read at full width and
    /// then cut: 2^64 - 1 becomes -1. Types in the last case need a reader method of their own
    /// name, such as ReadString.
    /// </summary>
    private static string ReadValue(ScalarType type, string? typeName) => type switch
    {
        ScalarType.Int32 => "(int)reader.ReadUInt64()",
        ScalarType.Int64 => "(long)reader.ReadUInt64()",
        ScalarType.Enum => $"({typeName})(int)reader.ReadUInt64()",
        ScalarType.Message => ReadMessage(typeName!, $"new {typeName}()"),
        _ => $"reader.Read{type}()",
    };

    /// <summary>
    /// Arguments are evaluated from left to right, so ReadLimit consumes the length before Read
    /// starts on the content.
    /// </summary>
    private static string ReadMessage(string typeName, string into) =>
        $"{typeName}Serializer.Read(ref reader, reader.ReadLimit(), {into})";

    /// <summary>Writers may leave out a key or value that has its type's default.</summary>
    private static string ReadMapEntry(Field field, string property)
    {
        ScalarType mapKey = field.MapKey!.Value;
        string value = field.Type switch
        {
            ScalarType.Int64 => "0L",
            ScalarType.String => "\"\"",
            ScalarType.Bytes => "Array.Empty<byte>()",
            _ => $"({field.TypeName}?)null",
        };
        // A message value that was left out is read from no bytes instead of being created with
        // new, so that its plain strings become empty rather than null, as Read does for them.
        string missing = field.Type == ScalarType.Message ? $" ?? {field.TypeName}Serializer.Deserialize([])" : "";
        // The shift drops the layout bits, so 10 >> 3 and 8 >> 3 both select the entry's key, and
        // the two parts may come in either order. A repeated key overwrites its earlier value. The
        // dictionary is created by the first entry, so a map without entries leaves the property
        // as it was.
        return $$"""
            {
                var end = reader.ReadLimit();
                var entryKey = {{(mapKey == ScalarType.String ? "\"\"" : "0")}};
                var value = {{value}};
                while (reader.IsBefore(end))
                {
                    var part = reader.ReadUInt32();
                    switch (part >> 3)
                    {
                        case 1:
                            entryKey = {{ReadValue(mapKey, null)}};
                            break;
                        case 2:
                            value = {{ReadValue(field.Type, field.TypeName)}};
                            break;
                        default:
                            reader.Skip(part);
                            break;
                    }
                }

                ({{property}} ??= [])[entryKey] = value{{missing}};
            }
            """;
    }
}
