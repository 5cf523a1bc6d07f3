namespace zorv.codec;

internal static class SchemaValidation
{
    /// <summary>The answer of <see cref="IProtoSchema.Validate"/>, which is the same for all kinds of schemas.</summary>
    public static bool IsValid(IProtoSchema schema, object? obj, Validater? validater)
    {
        if (obj is null || obj.GetType() != schema.Clz)
        {
            return false;
        }

        return obj is IValidator self ? self.Validate() : validater?.Invoke(obj) ?? true;
    }
}
