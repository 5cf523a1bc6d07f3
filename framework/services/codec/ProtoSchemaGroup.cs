using zorv.utils;

namespace zorv.codec;

/// <summary>Finds schemas by message id or by message class.</summary>
public class ProtoSchemaGroup
{
    private readonly Dictionary<Type, IProtoSchema> clzSchemas = [];
    private readonly Dictionary<int, IProtoSchema> idSchemas = [];

    /// <summary>In the order in which they were added.</summary>
    public List<IProtoSchema> Schemas { get; } = [];

    public void AddSchema(IProtoSchema schema)
    {
        Args.Verify(schema.Id > 0, "param error");
        Args.Verify(schema.Clz is not null, "param error");
        if (idSchemas.ContainsKey(schema.Id))
        {
            throw new ArgumentException($"duplicate schema id {schema.Id}");
        }

        clzSchemas.Add(schema.Clz, schema);
        idSchemas.Add(schema.Id, schema);
        Schemas.Add(schema);
    }

    /// <summary>Removes the schema of this class and id, if there is one.</summary>
    public void RemoveSchema(IProtoSchema schema)
    {
        if (GetProtoSchema(schema.Clz) is { } held && held.Id == schema.Id)
        {
            clzSchemas.Remove(held.Clz);
            idSchemas.Remove(held.Id);
            Schemas.Remove(held);
        }
    }

    public IProtoSchema? GetProtoSchema(int id) => idSchemas.GetValueOrDefault(id);

    public IProtoSchema? GetProtoSchema(Type clz) => clzSchemas.GetValueOrDefault(clz);
}
