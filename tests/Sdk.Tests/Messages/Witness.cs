/*
 * Gives the tests a second, independent view of each message, built on the classes that protoc
 * generated. Copy carries one of our messages over by reflection, with Set and Convert calling
 * back into Copy for nested ones, and Parse reads bytes with the standard parser. Both find the
 * generated type by the message's short name through descriptors. The extern alias keeps the two
 * sets of types apart.
 */
extern alias witness;

using System.Collections;
using System.Reflection;
using Google.Protobuf;
using Google.Protobuf.Reflection;
using Newtonsoft.Json;
using witness::Common;

namespace Sdk.Tests.Messages;

/// <summary>The same messages as protoc makes them from the schema.</summary>
internal static class Witness
{
    /// <summary>
    /// Keyed by name without package, so two messages of the same name would make ToDictionary
    /// throw when the class is first used.
    /// </summary>
    private static readonly Dictionary<string, MessageDescriptor> descriptors = typeof(Message).Assembly.GetTypes()
        .Where(type => type.IsClass && typeof(IMessage).IsAssignableFrom(type))
        .Select(type => ((IMessage)Activator.CreateInstance(type)!).Descriptor)
        .ToDictionary(descriptor => descriptor.Name);

    public static IEnumerable<MessageDescriptor> Messages => descriptors.Values;

    /// <summary>Reads without keeping what the schema does not have.</summary>
    public static IMessage Parse(string name, byte[] data) =>
        descriptors[name].Parser.WithDiscardUnknownFields(true).ParseFrom(data);

    /// <summary>A copy of one of our messages, made field by field.</summary>
    public static IMessage Copy(object message)
    {
        MessageDescriptor descriptor = descriptors[message.GetType().Name];
        // Parsing no bytes yields a new, empty message of a type known only at run time.
        IMessage copy = descriptor.Parser.ParseFrom(ByteString.Empty);
        // Properties are matched to schema fields by their JsonProperty name, so each public
        // property must carry that attribute, and each schema field must have such a property, or
        // the copy throws.
        Dictionary<string, PropertyInfo> properties = message.GetType().GetProperties().ToDictionary(property =>
            ((JsonPropertyAttribute)property.GetCustomAttributes(typeof(JsonPropertyAttribute), true)[0]).PropertyName!);
        foreach (FieldDescriptor field in descriptor.Fields.InDeclarationOrder())
        {
            Set(copy, field, properties[field.Name].GetValue(message));
        }

        return copy;
    }

    private static void Set(IMessage copy, FieldDescriptor field, object? value)
    {
        // Leaving the field untouched keeps it unset in the copy.
        if (value is null)
        {
            return;
        }

        if (field.IsMap)
        {
            // Map and repeated fields have no setter in the generated classes, so the collection
            // they already hold is filled in place.
            var map = (IDictionary)field.Accessor.GetValue(copy);
            foreach (DictionaryEntry entry in (IDictionary)value)
            {
                map[entry.Key] = Convert(entry.Value!);
            }
        }
        else if (field.IsRepeated)
        {
            var list = (IList)field.Accessor.GetValue(copy);
            foreach (object? item in (IEnumerable)value)
            {
                list.Add(field.FieldType == FieldType.Enum ? ToEnum(field, item) : Convert(item));
            }
        }
        else
        {
            field.Accessor.SetValue(copy, field.FieldType == FieldType.Enum ? ToEnum(field, value) : Convert(value));
        }
    }

    /// <summary>
    /// Our enum and the generated one are different types, so the value crosses over by its number,
    /// which may have no name in either.
    /// </summary>
    private static object ToEnum(FieldDescriptor field, object value) => Enum.ToObject(field.EnumType.ClrType, (int)value);

    private static object Convert(object value) => value switch
    {
        byte[] bytes => ByteString.CopyFrom(bytes),
        Tavu.IMessage message => Copy(message),
        _ => value,
    };
}
