namespace Tavu.Generator.Schema;

internal sealed record EnumMember(string Name, int Number, string Comment);
