using zorv.exception;

namespace zorv.simplejson;

/// <summary>Knows the serializer of each type.</summary>
public class JsonContext
{
    private readonly Dictionary<Type, IJsonSerializer> cacheSerializers = [];

    /// <summary>The types that are written as their plain text.</summary>
    public HashSet<Type> PrimitiveTypes { get; } =
    [
        typeof(object), typeof(bool), typeof(byte), typeof(sbyte), typeof(char),
        typeof(short), typeof(ushort), typeof(int), typeof(uint), typeof(long), typeof(ulong),
        typeof(float), typeof(double), typeof(decimal), typeof(DateTime), typeof(string),
    ];

    public IJsonSerializer GetSerializer(Type type)
    {
        if (cacheSerializers.TryGetValue(type, out IJsonSerializer? serializer))
        {
            return serializer;
        }

        if (!type.IsEnum && !PrimitiveTypes.Contains(type))
        {
            throw new NerithException($"missing json serializer {type.FullName}");
        }

        return cacheSerializers[type] = new ToStringSerializer();
    }

    public void SetSerializer(Type type, IJsonSerializer serializer) => cacheSerializers[type] = serializer;
}
