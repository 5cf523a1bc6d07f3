namespace Engine.Assets;

/// <summary>Where an asset is: in the first of the bundles it depends on, or by itself.</summary>
public class ResourceLocation(string internalId, params IReadOnlyList<ResourceLocation> dependencies)
{
    /// <summary>A path or an address; for an asset in a bundle, its name there.</summary>
    public string InternalId { get; } = internalId;

    public IReadOnlyList<ResourceLocation> Dependencies { get; } = dependencies;

    /// <summary>Whether the location itself is an address on the network.</summary>
    public bool IsRemote => InternalId.StartsWith("http", StringComparison.Ordinal);
}

/// <summary>A bundle's location, with the size and hash that its file is checked against.</summary>
public sealed class BundleLocation(string pathOrAddress, long size, string sha256) : ResourceLocation(pathOrAddress)
{
    public long Size { get; } = size;

    /// <summary>In lower-case hexadecimal digits.</summary>
    public string Sha256 { get; } = sha256;
}
