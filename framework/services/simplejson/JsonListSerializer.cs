using System.Text;

namespace zorv.simplejson;

/// <summary>Writes the members of an object as a list.</summary>
public class JsonListSerializer : IJsonSerializer
{
    public List<MemberJsonSerializer> ChildSerializers { get; } = [];

    public void Serialize(object? obj, StringBuilder builder)
    {
        builder.Append('[');
        for (int i = 0; i < ChildSerializers.Count; i++)
        {
            builder.Append(i > 0 ? "," : "");
            ChildSerializers[i].SerializeMember(obj, builder);
        }

        builder.Append(']');
    }
}
