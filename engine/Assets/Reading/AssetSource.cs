namespace Engine.Assets;

/// <summary>A file that a name has led to, in a bundle or among the packaged ones, with the reader for it.</summary>
/// <param name="Reader">What makes the asset.</param>
/// <param name="Key">The name with its ending.</param>
/// <param name="Place">Tells this file from others with the same key.</param>
/// <param name="Fetch">Gets its bytes.</param>
internal sealed record AssetSource(AssetReader Reader, string Key, string Place, Func<Task<byte[]>> Fetch)
{
    /// <summary>Looks through the locators first, then among the packaged files; null when the name isn't found.</summary>
    public static AssetSource? Find(Type type, string name, bool isPackagedOnly)
    {
        AssetReader[] readers = AssetReader.Of(type);
        (AssetReader Reader, string Key)[] tries = Array.Find(readers, r => name.EndsWith(r.Ending, StringComparison.Ordinal)) is { } named
            ? [(named, name)]
            : [.. readers.Select(r => (r, name + r.Ending))];
        return (isPackagedOnly ? null : AssetCatalogs.Find(tries))
            ?? tries.Select(t => FindPackaged(t.Reader, t.Key)).FirstOrDefault(s => s != null);
    }

    private static AssetSource? FindPackaged(AssetReader reader, string key) => Resources.FindFile(key) is { } path
        ? new AssetSource(reader, key, Path.GetFullPath(path), () => Task.FromResult(File.ReadAllBytes(path)))
        : null;
}
