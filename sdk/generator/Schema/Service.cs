namespace Tavu.Generator.Schema;

internal sealed record Service(string Name, string Package, IReadOnlyList<Method> Methods, string Comment);
