namespace Engine.Assets;

/// <summary>
/// Marks the static method of an asset's class that makes one from a file with one of these endings. It takes an
/// <see cref="AssetFile"/> and gives the asset or a task of it. Derived classes inherit it.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class AssetReaderAttribute(params string[] endings) : Attribute
{
    public IReadOnlyList<string> Endings { get; } = endings;
}
