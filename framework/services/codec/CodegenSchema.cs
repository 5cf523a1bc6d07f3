/*
 * Adapts a pair of write and read delegates to IProtoSchema, so that generated code can be used
 * like any other schema. The array overloads wrap the stream delegates in a memory stream, while
 * the stream overloads work on the caller's stream. Validation goes through SchemaValidation,
 * where a null validater accepts any object of the right class that doesn't check itself.
 */
using zorv.utils;

namespace zorv.codec;

/// <summary>A schema over the functions that a code generator made for the message class.</summary>
public class CodegenSchema : IProtoSchema
{
    private static readonly byte[] DataZero = [];

    private readonly SerializeToStream serializeToStream;
    private readonly DeserializeFromStream deserializeFromStream;
    private readonly Validater? validater;

    public CodegenSchema(
        int id,
        Type clz,
        SerializeToStream serializeToStream,
        DeserializeFromStream deserializeFromStream,
        Validater? validater)
    {
        Args.Verify(serializeToStream is not null && deserializeFromStream is not null, "null pointer");
        Id = id;
        Clz = clz;
        this.serializeToStream = serializeToStream;
        this.deserializeFromStream = deserializeFromStream;
        this.validater = validater;
    }

    public delegate void SerializeToStream(object obj, Stream stream);

    public delegate object DeserializeFromStream(Stream stream);

    public int Id { get; }

    public Type Clz { get; }

    public byte[] Serialize(object obj)
    {
        MemoryStream stream = MemoryStreamUtils.GlobalThreadLocalMemory;
        serializeToStream(obj, stream);
        // ToArray copies the bytes out, so later use of the stream can't change the result.
        return stream.ToArray();
    }

    public int Serialize(object obj, Stream stream)
    {
        long start = stream.Position;
        serializeToStream(obj, stream);
        // The count is the distance the position moved, so the stream may already hold data: from
        // 10 to 25 gives 15. It must support Position.
        return (int)(stream.Position - start);
    }

    public object Deserialize(Stream stream) => deserializeFromStream(stream);

    /// <summary>No array reads like an empty one.</summary>
    public object Deserialize(byte[]? data)
    {
        using var stream = new MemoryStream(data ?? DataZero);
        return deserializeFromStream(stream);
    }

    public bool Validate(object? obj) => SchemaValidation.IsValid(this, obj, validater);
}
