namespace Tavu.Generator.Schema;

/// <param name="Number">The number on the wire.</param>
/// <param name="Property">The name in C#.</param>
/// <param name="JsonName">The name in JSON, and of the stubs' parameters.</param>
/// <param name="Presence">How many values it holds, and when they are written.</param>
/// <param name="Type">The type of the value, of one element, or of a map's values.</param>
/// <param name="TypeName">The class of a message or enum.</param>
/// <param name="JsonNumber">A 64-bit integer that is a JSON number and not a string.</param>
/// <param name="MapKey">The type of a map's keys.</param>
/// <param name="Comment">What the schema says of it, or nothing.</param>
internal sealed record Field(
    int Number,
    string Property,
    string JsonName,
    Presence Presence,
    ScalarType Type,
    string? TypeName,
    bool JsonNumber,
    ScalarType? MapKey,
    string Comment)
{
    /// <summary>What the editor shows for the property and for the stubs' parameter.</summary>
    public string Description =>
        Presence == Presence.Optional ? $"{Comment} Null leaves it out; every other value is sent.".TrimStart() : Comment;

    /// <summary>Packed fields travel as one run of numbers.</summary>
    public bool IsPacked => Presence == Presence.Repeated && Type is not (ScalarType.String or ScalarType.Message);

    /// <summary>The C# type of one value.</summary>
    public string ValueType => Type switch
    {
        ScalarType.Int32 => "int",
        ScalarType.Int64 => "long",
        ScalarType.UInt32 => "uint",
        ScalarType.UInt64 => "ulong",
        ScalarType.Bool => "bool",
        ScalarType.Double => "double",
        ScalarType.String => "string",
        ScalarType.Bytes => "byte[]",
        _ => TypeName!,
    };

    /// <summary>The C# type of the property.</summary>
    public string PropertyType => Presence switch
    {
        Presence.Repeated => $"{ValueType}[]?",
        Presence.Map => $"Dictionary<{(MapKey == ScalarType.String ? "string" : "int")}, {ValueType}>?",
        Presence.Optional => $"{ValueType}?",
        _ => Type is ScalarType.String or ScalarType.Bytes or ScalarType.Message ? $"{ValueType}?" : ValueType,
    };
}
