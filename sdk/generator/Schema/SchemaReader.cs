using Google.Protobuf.Reflection;
using ProtoBuf;

namespace Tavu.Generator.Schema;

/// <summary>Reads the .proto files and refuses what the serializers cannot do.</summary>
internal sealed class SchemaReader
{
    // The number of the method option that options.proto declares.
    private const int RoutedOption = 50001;

    private readonly List<SchemaError> errors = [];
    private readonly Dictionary<string, MessageType> messages = [];
    private readonly Dictionary<string, SchemaComments> commentsByFile = [];

    public IReadOnlyList<SchemaError> Errors => errors;

    /// <param name="sources">The text of each file by its path, as other files import it.</param>
    public IReadOnlyList<SchemaFile> Read(IEnumerable<KeyValuePair<string, string>> sources)
    {
        var set = new FileDescriptorSet();
        foreach (KeyValuePair<string, string> source in sources)
        {
            set.Add(source.Key, includeInOutput: true, new StringReader(source.Value));
            commentsByFile[source.Key] = new SchemaComments(source.Value);
        }

        set.Process();
        errors.AddRange(set.GetErrors()
            .Where(error => error.IsError)
            .Select(error => new SchemaError(error.File, error.LineNumber, error.ColumnNumber, error.Message)));
        if (errors.Count > 0)
        {
            return [];
        }

        // Files at the root come first, then the folders by name: the order in which messages are registered.
        var files = set.Files.Where(file => file.IncludeInOutput)
            .OrderBy(file => file.Name.Contains('/'))
            .ThenBy(file => file.Name, StringComparer.Ordinal)
            .ToList();
        foreach (FileDescriptorProto file in files)
        {
            foreach (DescriptorProto type in file.MessageTypes)
            {
                messages.Add($".{file.Package}.{type.Name}", ReadMessage(file, type));
            }
        }

        return files.ConvertAll(file => new SchemaFile(
            file.Name,
            file.MessageTypes.ConvertAll(type => messages[$".{file.Package}.{type.Name}"]),
            file.EnumTypes.ConvertAll(type => ReadEnum(file, type)),
            file.Services.ConvertAll(service => ReadService(file, service))));
    }

    private static string SimpleName(string typeName) => typeName.Substring(typeName.LastIndexOf('.') + 1);

    /// <summary>Capitalises the first letter and every letter after an underscore or a digit.</summary>
    private static string PropertyName(string fieldName)
    {
        char[] name = fieldName.ToCharArray();
        for (int i = 0; i < name.Length; i++)
        {
            if (i == 0 || name[i - 1] == '_' || char.IsDigit(name[i - 1]))
            {
                name[i] = char.ToUpperInvariant(name[i]);
            }
        }

        return new string(name).Replace("_", "");
    }

    private string Comment(FileDescriptorProto file, string type, string? member = null) => commentsByFile[file.Name].Of(type, member);

    private EnumType ReadEnum(FileDescriptorProto file, EnumDescriptorProto type) => new(
        type.Name,
        type.Values.ConvertAll(value => new EnumMember(value.Name, value.Number, Comment(file, type.Name, value.Name))),
        Comment(file, type.Name));

    private MessageType ReadMessage(FileDescriptorProto file, DescriptorProto type)
    {
        if (type.NestedTypes.Any(nested => nested.Options?.MapEntry != true) || type.EnumTypes.Count > 0)
        {
            Refuse(file, type.Name, "types inside a message are not supported");
        }

        if (type.Fields.Any(field => field.ShouldSerializeOneofIndex() && !field.Proto3Optional))
        {
            Refuse(file, type.Name, "oneof is not supported");
        }

        IEnumerable<Field> fields = type.Fields.OrderBy(field => field.Number).Select(field => ReadField(file, type, field));
        return new MessageType(type.Name, fields.ToList(), Comment(file, type.Name));
    }

    private Field ReadField(FileDescriptorProto file, DescriptorProto message, FieldDescriptorProto field)
    {
        DescriptorProto entry = message.NestedTypes.FirstOrDefault(nested =>
            nested.Options?.MapEntry == true && field.TypeName == $".{file.Package}.{message.Name}.{nested.Name}");
        FieldDescriptorProto value = entry?.Fields[1] ?? field;
        Presence presence = entry is not null ? Presence.Map
            : field.label == FieldDescriptorProto.Label.LabelRepeated ? Presence.Repeated
            : field.Proto3Optional ? Presence.Optional
            : Presence.Plain;
        string place = $"{message.Name}.{field.Name}";
        ScalarType? mapKey = entry is null ? null : ReadType(file, place, entry.Fields[0]);
        var result = new Field(
            field.Number,
            PropertyName(field.Name),
            field.JsonName,
            presence,
            ReadType(file, place, value),
            value.TypeName is { Length: > 0 } name ? SimpleName(name) : null,
            field.Options?.Jstype == FieldOptions.JSType.JsNumber || presence == Presence.Map,
            mapKey,
            Comment(file, message.Name, field.Name));
        if (field.Number >= 1 << 11)
        {
            Refuse(file, place, "keys of more than two bytes are not supported");
        }

        if (!IsSupported(result))
        {
            Refuse(file, place, $"{presence.ToString().ToLowerInvariant()} fields of this type are not supported");
        }

        return result;
    }

    private static bool IsSupported(Field field) => field.Presence switch
    {
        Presence.Optional => field.Type is ScalarType.Int32 or ScalarType.Int64 or ScalarType.Bool or ScalarType.Enum
            or ScalarType.String or ScalarType.Bytes,
        Presence.Repeated => field.Type is ScalarType.Int32 or ScalarType.Int64 or ScalarType.Enum
            or ScalarType.String or ScalarType.Message,
        Presence.Map => field.MapKey is ScalarType.String or ScalarType.Int32 && field.Type is ScalarType.Int64
            or ScalarType.String or ScalarType.Bytes or ScalarType.Message,
        _ => true,
    };

    private ScalarType ReadType(FileDescriptorProto file, string place, FieldDescriptorProto field)
    {
        switch (field.type)
        {
            case FieldDescriptorProto.Type.TypeInt32:
                return ScalarType.Int32;
            case FieldDescriptorProto.Type.TypeInt64:
                return ScalarType.Int64;
            case FieldDescriptorProto.Type.TypeUint32:
                return ScalarType.UInt32;
            case FieldDescriptorProto.Type.TypeUint64:
                return ScalarType.UInt64;
            case FieldDescriptorProto.Type.TypeBool:
                return ScalarType.Bool;
            case FieldDescriptorProto.Type.TypeEnum:
                return ScalarType.Enum;
            case FieldDescriptorProto.Type.TypeDouble:
                return ScalarType.Double;
            case FieldDescriptorProto.Type.TypeString:
                return ScalarType.String;
            case FieldDescriptorProto.Type.TypeBytes:
                return ScalarType.Bytes;
            case FieldDescriptorProto.Type.TypeMessage:
                return ScalarType.Message;
            default:
                Refuse(file, place, $"{field.type} is not supported");
                return ScalarType.Int32;
        }
    }

    private Service ReadService(FileDescriptorProto file, ServiceDescriptorProto service)
    {
        foreach (MethodDescriptorProto method in service.Methods.Where(method => method.ClientStreaming || method.ServerStreaming))
        {
            Refuse(file, $"{service.Name}.{method.Name}", "streams are not supported");
        }

        List<Method> methods = service.Methods.ConvertAll(method => new Method(
            method.Name,
            method.Options is not null && Extensible.GetValue<bool>(method.Options, RoutedOption),
            messages[method.InputType],
            SimpleName(method.OutputType),
            Comment(file, service.Name, method.Name)));
        return new Service(service.Name, file.Package, methods, Comment(file, service.Name));
    }

    private void Refuse(FileDescriptorProto file, string place, string reason) =>
        errors.Add(new SchemaError(file.Name, 0, 0, $"{place}: {reason}"));
}
