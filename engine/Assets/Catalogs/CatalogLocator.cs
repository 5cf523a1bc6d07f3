using System.Diagnostics.CodeAnalysis;

namespace Engine.Assets;

/// <summary>Answers from one catalog.</summary>
internal sealed class CatalogLocator : IResourceLocator
{
    private readonly Dictionary<string, BundleLocation> m_Bundles;
    private readonly Dictionary<string, ResourceLocation[]> m_Assets;

    /// <param name="file">The catalog.</param>
    /// <param name="locate">Turns a bundle's path into its address or full path.</param>
    public CatalogLocator(CatalogFile file, Func<CatalogFile.Bundle, string> locate)
    {
        LocatorId = file.Id;
        m_Bundles = file.Bundles.ToDictionary(b => b.Key, b => new BundleLocation(locate(b.Value), b.Value.Size, b.Value.Sha256));
        m_Assets = file.Assets.ToDictionary(a => a.Key, a => new[] { new ResourceLocation(a.Key, [.. a.Value.Select(FindBundle)]) });

        ResourceLocation FindBundle(string name) =>
            m_Bundles.TryGetValue(name, out BundleLocation? bundle)
                ? bundle
                : throw new FormatException($"The catalog \"{file.Id}\" has no bundle \"{name}\".");
    }

    public string LocatorId { get; }

    public IEnumerable<object> Keys => m_Assets.Keys;

    public IEnumerable<BundleLocation> Bundles => m_Bundles.Values;

    /// <summary>Ignores the type, which only decides how the bytes are read.</summary>
    public bool Locate(object key, Type type, [NotNullWhen(true)] out IReadOnlyList<ResourceLocation>? locations)
    {
        locations = key is string text ? m_Assets.GetValueOrDefault(text) : null;
        return locations != null;
    }
}
