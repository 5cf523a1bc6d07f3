namespace zorv.codec;

/// <summary>Several groups seen as one, as they were when this was made. No id and no class may be in two of them.</summary>
public class ProtoSchemaGroupCompound
{
    private readonly ProtoSchemaGroup allinoneSchemaGroups = new();

    public ProtoSchemaGroupCompound(params ProtoSchemaGroup[] allSchemaGroups)
    {
        foreach (IProtoSchema schema in allSchemaGroups.SelectMany(group => group.Schemas))
        {
            allinoneSchemaGroups.AddSchema(schema);
        }
    }

    public IProtoSchema? GetProtoSchema(int id) => allinoneSchemaGroups.GetProtoSchema(id);

    public IProtoSchema? GetProtoSchema(Type clz) => allinoneSchemaGroups.GetProtoSchema(clz);

    public List<IProtoSchema> GetSchemas() => allinoneSchemaGroups.Schemas;
}
