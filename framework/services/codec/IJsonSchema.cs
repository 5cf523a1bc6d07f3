/*
 * Converts messages of one class to and from JSON text; JsonSchemaGroup finds implementations by
 * Clz.
 */
namespace zorv.codec;

public interface IJsonSchema
{
    string Serialize(object obj);

    object Deserialize(string data);

    int Id { get; }

    Type Clz { get; }

    bool Validate(object? obj);
}
