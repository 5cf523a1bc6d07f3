namespace Tavu.Generator.Schema;

/// <summary>A remote method. The route of a routed one ends with a resource id.</summary>
internal sealed record Method(string Name, bool IsRouted, MessageType Args, string Reply, string Comment);
