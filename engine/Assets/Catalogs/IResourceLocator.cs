/*
 * Turns asset keys into locations that carry their dependencies.
 */
using System.Diagnostics.CodeAnalysis;

namespace Engine.Assets;

/// <summary>Knows where assets are, by key.</summary>
public interface IResourceLocator
{
    string LocatorId { get; }

    IEnumerable<object> Keys { get; }

    /// <summary>
    /// Locations may be null only on false, which CatalogLocator returns for non-string keys.
    /// </summary>
    bool Locate(object key, Type type, [NotNullWhen(true)] out IReadOnlyList<ResourceLocation>? locations);
}
