/*
 * Generates a message's serializer class. The public forms in the template only prepare a reader
 * or writer, then call Read or Write, which ReadingCode and WritingCode add to the same class.
 * Nested messages go straight to another serializer's Read or Write, sharing the caller's reader
 * or writer.
 */
using Tavu.Generator.Schema;

namespace Tavu.Generator.Code;

/// <summary>The serializer class: its public forms, and the two methods that do the work for all of them.</summary>
internal static class SerializerCode
{
    public static void Write(CodeText code, MessageType message)
    {
        string name = message.Name;
        code.Add("");
        code.Open($"public static class {name}Serializer");
        // Forms without an instance pass a new one; the others read into what they are given.
        // Merged lists are stored here and not in Read, because nested reads share the reader and
        // the outermost call alone knows that all of them are done. DeserializeLength takes its
        // limit from stream.Position, so the stream must support that. The length-delimited form
        // reads the length with one reader and the content with another. When writing, the message
        // is first turned into bytes, as its length has to precede it.
        code.Add($$"""
            public static {{name}} DeserializeFrom(Stream stream) => Deserialize(stream, new {{name}}());

            public static {{name}} DeserializeLengthDelimited(Stream stream) => DeserializeLengthDelimited(stream, new {{name}}());

            public static {{name}} DeserializeLength(Stream stream, int length) => DeserializeLength(stream, length, new {{name}}());

            public static {{name}} Deserialize(byte[] buffer) => Deserialize(buffer, new {{name}}());

            public static {{name}} Deserialize(byte[] buffer, {{name}} instance)
            {
                var reader = new WireBufferReader(buffer);
                Read(ref reader, WireLimit.None, instance);
                reader.Merged?.Store();
                return instance;
            }

            public static {{name}} DeserializeLengthDelimited(Stream stream, {{name}} instance) =>
                DeserializeUntil(stream, new WireStreamReader(stream).ReadLimit(), instance);

            public static {{name}} DeserializeLength(Stream stream, int length, {{name}} instance) =>
                DeserializeUntil(stream, stream.Position + length, instance);

            public static {{name}} Deserialize(Stream stream, {{name}} instance) => DeserializeUntil(stream, WireLimit.None, instance);

            private static {{name}} DeserializeUntil(Stream stream, long limit, {{name}} instance)
            {
                var reader = new WireStreamReader(stream);
                Read(ref reader, limit, instance);
                reader.Merged?.Store();
                return instance;
            }

            public static void Serialize(Stream stream, {{name}} instance)
            {
                using var writer = WireWriter.Rent(stream);
                Write(writer, instance);
            }

            public static byte[] SerializeToBytes({{name}} instance)
            {
                using var writer = WireWriter.Rent();
                Write(writer, instance);
                return writer.ToArray();
            }

            public static void SerializeLengthDelimited(Stream stream, {{name}} instance) =>
                ProtocolParser.WriteBytes(stream, SerializeToBytes(instance));

            """);
        // Still inside the class opened above; the Close below ends it. Nested calls from other
        // serializers need both methods to be internal.
        WritingCode.Write(code, message);
        code.Add("");
        ReadingCode.Write(code, message);
        code.Close();
    }
}
