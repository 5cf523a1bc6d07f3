namespace Tavu.Generator.Schema;

internal sealed record MessageType(string Name, IReadOnlyList<Field> Fields, string Comment);
