namespace Tavu.Generator.Schema;

internal sealed record EnumType(string Name, IReadOnlyList<EnumMember> Members, string Comment);
