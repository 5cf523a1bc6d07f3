using System.Text;

namespace zorv.simplejson;

/// <summary>How to read a member and how to write it.</summary>
public class MemberJsonSerializer(IMemberGetter memberGetter, IJsonSerializer serializer)
{
    public IMemberGetter MemberGetter { get; } = memberGetter;

    public IJsonSerializer Serializer { get; } = serializer;

    internal void SerializeMember(object? obj, StringBuilder builder) =>
        Serializer.Serialize(MemberGetter.GetMember(obj), builder);
}
