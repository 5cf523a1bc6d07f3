namespace Tavu.Generator.Schema;

internal sealed record EnumType(string Name, IReadOnlyList<KeyValuePair<string, int>> Members);
