using System.Text;

namespace zorv.simplejson;

/// <summary>Writes the members of an object as a map. The keys stand as they are, without quotes.</summary>
public class JsonMapSerializer : IJsonSerializer
{
    public List<KeyValuePair<string, MemberJsonSerializer>> ChildSerializers { get; } = [];

    public void Serialize(object? obj, StringBuilder builder)
    {
        builder.Append('{');
        for (int i = 0; i < ChildSerializers.Count; i++)
        {
            (string key, MemberJsonSerializer child) = ChildSerializers[i];
            builder.Append(i > 0 ? "," : "").Append(key).Append(':');
            child.SerializeMember(obj, builder);
        }

        builder.Append('}');
    }
}
