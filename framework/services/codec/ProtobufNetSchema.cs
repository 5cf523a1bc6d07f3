/*
 * Lets the shared default protobuf model write and read messages, using the class given at
 * construction for reading and the object's own type for writing. Validation is left to
 * SchemaValidation.
 */
using ProtoBuf.Meta;
using zorv.utils;

namespace zorv.codec;

/// <summary>A schema over the protobuf serialiser's run-time model of the message class.</summary>
public class ProtobufNetSchema(int id, Type clz, Validater? validater) : IProtoSchema
{
    public int Id { get; } = id;

    public Type Clz { get; } = clz;

    public byte[] Serialize(object obj)
    {
        MemoryStream stream = MemoryStreamUtils.GlobalThreadLocalMemory;
        RuntimeTypeModel.Default.Serialize(stream, obj);
        return stream.ToArray();
    }

    public int Serialize(object obj, Stream stream)
    {
        long start = stream.Position;
        RuntimeTypeModel.Default.Serialize(stream, obj);
        return (int)(stream.Position - start);
    }

    /// <summary>
    /// The null means that there is no existing object to merge into, so a new Clz is made.
    /// </summary>
    public object Deserialize(Stream stream) => RuntimeTypeModel.Default.Deserialize(stream, null, Clz);

    public object Deserialize(byte[] data)
    {
        // The MemoryStream constructor throws on a null array, unlike CodegenSchema, which reads
        // null as empty.
        using var stream = new MemoryStream(data);
        return Deserialize(stream);
    }

    public bool Validate(object? obj) => SchemaValidation.IsValid(this, obj, validater);
}
