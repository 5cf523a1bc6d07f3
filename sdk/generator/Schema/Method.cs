namespace Tavu.Generator.Schema;

/// <param name="IsRouted">The route ends with a resource id.</param>
internal sealed record Method(string Name, bool IsRouted, MessageType Args, string Reply);
