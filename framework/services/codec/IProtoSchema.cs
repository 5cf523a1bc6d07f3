namespace zorv.codec;

/// <summary>How the messages of one class are written, read and checked, and which id they have on the wire.</summary>
public interface IProtoSchema
{
    byte[] Serialize(object obj);

    /// <returns>The number of bytes written.</returns>
    int Serialize(object obj, Stream stream);

    object Deserialize(Stream stream);

    object Deserialize(byte[] data);

    /// <summary>Whether the object is a valid instance of exactly this schema's class.</summary>
    bool Validate(object? obj);

    int Id { get; }

    Type Clz { get; }
}
