namespace Tavu.Generator.Schema;

internal enum Presence
{
    /// <summary>Not written when it has its type's default.</summary>
    Plain,

    /// <summary>Written whenever it has a value.</summary>
    Optional,
    Repeated,
    Map,
}
