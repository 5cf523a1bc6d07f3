namespace Tavu.Generator.Schema;

internal sealed record SchemaFile(
    string Path,
    IReadOnlyList<MessageType> Messages,
    IReadOnlyList<EnumType> Enums,
    IReadOnlyList<Service> Services);
