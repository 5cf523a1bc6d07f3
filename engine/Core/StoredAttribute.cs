namespace Engine;

/// <summary>A field that scene files and configuration assets set and that clones copy, whatever its access.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class StoredAttribute(string? name = null) : Attribute
{
    public string? Name { get; } = name;
}
