/*
 * Generates a message's Write method, the counterpart of the Read method from ReadingCode.
 * WriteField chooses a writer call by the field's presence and type; WriteNested and WriteMap
 * handle content that needs a length around it, between writer.Begin and writer.End. Keys are
 * computed here and appear in the generated code as constants.
 */
using Tavu.Generator.Schema;

namespace Tavu.Generator.Code;

/// <summary>The method that writes a message's fields in the order of their numbers.</summary>
internal static class WritingCode
{
    public static void Write(CodeText code, MessageType message)
    {
        code.Open($"internal static void Write(WireWriter writer, {message.Name} instance)");
        code.Add("ArgumentNullException.ThrowIfNull(instance);");
        // Nothing sorts the fields here: they are written in the order in which message.Fields
        // holds them.
        foreach (Field field in message.Fields)
        {
            WriteField(code, field);
        }

        code.Close();
    }

    private static void WriteField(CodeText code, Field field)
    {
        // The literal holds the key's wire bytes, lowest first. A string field 1 has key 10 and
        // gives 0x0A; field 16 has key 130 and gives 0x0182, so 0x82 goes out before 0x01.
        string key = WireKey.Bytes(WireKey.Of(field));
        string value = $"instance.{field.Property}";
        // Cases for single types come before the general case of the same presence, which would
        // otherwise take their fields.
        switch (field.Presence)
        {
            case Presence.Optional:
                // The cast keeps null as null, so an enum that isn't set stays distinct from one
                // that is zero.
                string cast = field.Type == ScalarType.Enum ? "(int?)" : "";
                code.Add($"writer.Optional({key}, {cast}{value});");
                break;
            case Presence.Repeated when field.Type == ScalarType.Message:
                // The braces also give the local start from WriteNested a scope of its own;
                // without them, two nested fields in one message would declare it twice.
                code.Open($"foreach (var item in {value} ?? [])");
                WriteNested(code, key, field.TypeName!, "item");
                code.Close();
                break;
            case Presence.Repeated:
                code.Add($"writer.{(field.IsPacked ? "Packed" : "Strings")}({key}, {value});");
                break;
            case Presence.Map:
                WriteMap(code, field, key, value);
                break;
            case Presence.Plain when field.Type == ScalarType.Message:
                code.Open($"if ({value} is not null)");
                WriteNested(code, key, field.TypeName!, value);
                code.Close();
                break;
            case Presence.Plain when field.Type == ScalarType.Enum:
                code.Add($"writer.Int32({key}, (int){value});");
                break;
            case Presence.Plain when field.Type == ScalarType.UInt32:
                code.Add($"writer.UInt64({key}, {value});");
                break;
            default:
                // The type's name is the writer method's name, so a type that gets here needs a
                // method such as writer.String.
                code.Add($"writer.{field.Type}({key}, {value});");
                break;
        }
    }

    private static void WriteNested(CodeText code, string key, string typeName, string value) => code.Add($"""
        var start = writer.Begin({key});
        {typeName}Serializer.Write(writer, {value});
        writer.End(start);
        """);

    /// <summary>
    /// An entry is written like a nested message with its key as field 1 and its value as field 2.
    /// Both are written even when they are zero or empty, though ReadMapEntry also accepts entries
    /// without them.
    /// </summary>
    private static void WriteMap(CodeText code, Field field, string key, string value)
    {
        ScalarType mapKey = field.MapKey!.Value;
        code.Open($"foreach (var entry in {value} ?? [])");
        code.Add($"var start = writer.Begin({key});");
        code.Add($"writer.Key({WireKey.Bytes(WireKey.Of(1, mapKey))});");
        // The cast extends the sign, so an int key of -1 is written as 2^64 - 1, which the reading
        // side cuts back to -1.
        code.Add(mapKey == ScalarType.String ? "writer.Text(entry.Key);" : "writer.Varint((ulong)entry.Key);");
        string valueKey = WireKey.Bytes(WireKey.Of(2, field.Type));
        if (field.Type == ScalarType.Message)
        {
            // It needs a name other than start, which is in the same scope and still open: the
            // value must end before the entry does.
            code.Add($"""
                var valueStart = writer.Begin({valueKey});
                {field.TypeName}Serializer.Write(writer, entry.Value);
                writer.End(valueStart);
                """);
        }
        else
        {
            code.Add($"writer.Key({valueKey});");
            code.Add(field.Type switch
            {
                ScalarType.String => "writer.Text(entry.Value);",
                ScalarType.Bytes => "writer.Block(entry.Value);",
                _ => "writer.Varint((ulong)entry.Value);",
            });
        }

        code.Add("writer.End(start);");
        code.Close();
    }
}
