/*
 * Holds one JSON schema for each message class and looks it up by exactly that class, so a derived
 * class doesn't find its base's schema. Ids are neither checked nor indexed, and an unknown class
 * gives null.
 */
using zorv.utils;

namespace zorv.codec;

/// <summary>Finds JSON schemas by message class.</summary>
public class JsonSchemaGroup
{
    private readonly Dictionary<Type, IJsonSchema> clzSchemas = [];

    public void AddSchema(IJsonSchema schema)
    {
        Args.Verify(schema.Clz is not null, "param error");
        if (!clzSchemas.TryAdd(schema.Clz, schema))
        {
            throw new Exception($"duplicate json schema key {schema.Clz.FullName}");
        }
    }

    public IJsonSchema? GetProtoSchema(Type clz) => clzSchemas.GetValueOrDefault(clz);
}
