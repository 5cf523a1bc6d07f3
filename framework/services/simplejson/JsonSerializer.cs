using System.Text;

namespace zorv.simplejson;

/// <summary>Turns a value into text with the serializer that the context has for its type.</summary>
public class JsonSerializer(JsonContext context)
{
    private const int CacheLimit = 8;
    private const int SizeLimit = 4 * 1024 * 1024;

    public StringBuilderPool BuilderPool { get; } = new(CacheLimit, SizeLimit);

    public string Serialize(object obj)
    {
        ArgumentNullException.ThrowIfNull(obj);
        IJsonSerializer serializer = context.GetSerializer(obj.GetType());
        StringBuilder builder = BuilderPool.Malloc();
        try
        {
            serializer.Serialize(obj, builder);
            return builder.ToString();
        }
        finally
        {
            BuilderPool.Free(builder);
        }
    }
}
