using System.IO.Compression;
using System.Security.Cryptography;
using System.Text.Json;
using Engine;
using Engine.Assets;

namespace Packer;

/// <summary>Packs files into bundles and writes the catalog that names them.</summary>
/// <param name="id">For a catalog that is to be downloaded, its place on the content network.</param>
public sealed class CatalogPacker(string id)
{
    // A fixed time stamp: the same files give the same bundle, so that players download only what has changed.
    private static readonly DateTimeOffset s_NoTime = new(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);

    private readonly SortedDictionary<string, (string Bundle, string File)> m_Assets = new(StringComparer.Ordinal);

    internal IEnumerable<string> Files => m_Assets.Values.Select(a => a.File);

    private IEnumerable<IGrouping<string, (string Key, string File)>> Bundles =>
        m_Assets.GroupBy(a => a.Value.Bundle, a => (a.Key, a.Value.File));

    /// <summary>Adds a file to a bundle; it is loaded by the key.</summary>
    /// <exception cref="PackException">The key is taken, or the bundle's name can't be part of an address.</exception>
    public void Add(string bundle, string key, string file)
    {
        if (!Paths.IsPlainName(bundle))
        {
            throw new PackException($"The bundle \"{bundle}\" needs a name of letters, digits, \"-\", \"_\" and \".\".");
        }

        if (!m_Assets.TryAdd(key, (bundle, file)))
        {
            throw new PackException($"{file} would be dropped: {m_Assets[key].File} has the key \"{key}\" too.");
        }
    }

    /// <summary>Writes the bundles, then the catalog beside them. Bundles that only the replaced catalog named are deleted.</summary>
    /// <param name="catalogPath">Where the catalog goes.</param>
    /// <param name="key">Signs a catalog that is to be downloaded; one packaged with the app needs no signature.</param>
    /// <exception cref="PackException">Another kind of file is in the catalog's place.</exception>
    public void Write(string catalogPath, ECDsa? key)
    {
        catalogPath = Path.GetFullPath(catalogPath);
        string folder = Path.GetDirectoryName(catalogPath)!;
        string[] former = [.. BundlesOf(catalogPath).Select(b => b.Path).Where(IsBundleName)];
        var bundles = Bundles.ToDictionary(b => b.Key, b => WriteBundle(folder, b));
        var assets = m_Assets.ToDictionary(a => a.Key, a => new[] { a.Value.Bundle });
        WholeFile.Write(catalogPath, new CatalogFile(id, bundles, assets).Write(key));

        foreach (string stale in former.Except(bundles.Values.Select(b => b.Path), StringComparer.OrdinalIgnoreCase))
        {
            File.Delete(Path.Combine(folder, stale));
        }

        static bool IsBundleName(string path) => Paths.IsPlainName(path) && path.EndsWith(".bundle", StringComparison.Ordinal);
    }

    /// <summary>Whether the catalog at that path names exactly the bundles that <see cref="Write"/> would write.</summary>
    internal bool HasSameBundlesAs(string catalogPath)
    {
        using FileStream scratch = File.Create(Path.GetTempFileName(), bufferSize: 0, FileOptions.DeleteOnClose);
        return BundlesOf(catalogPath).ToHashSet().SetEquals(Bundles.Select(b => Zip(b, scratch)));
    }

    private static CatalogFile.Bundle[] BundlesOf(string catalogPath)
    {
        try
        {
            return File.Exists(catalogPath) ? [.. CatalogFile.Read(File.ReadAllBytes(catalogPath), key: null).Bundles.Values] : [];
        }
        catch (JsonException)
        {
            throw new PackException($"{catalogPath} is in the way: the packer didn't write it.");
        }
    }

    private static CatalogFile.Bundle WriteBundle(string folder, IGrouping<string, (string Key, string File)> bundle)
    {
        using var file = new WholeFile(folder);
        CatalogFile.Bundle written = Zip(bundle, file.Content);
        file.Finish(Path.Combine(folder, written.Path));
        return written;
    }

    private static CatalogFile.Bundle Zip(IGrouping<string, (string Key, string File)> bundle, Stream content)
    {
        content.SetLength(0);
        using (var archive = new ZipArchive(content, ZipArchiveMode.Create, leaveOpen: true))
        {
            foreach ((string key, string file) in bundle)
            {
                ZipArchiveEntry entry = archive.CreateEntry(key);
                entry.LastWriteTime = s_NoTime;
                using Stream target = entry.Open();
                using FileStream source = File.OpenRead(file);
                source.CopyTo(target);
            }
        }

        content.Position = 0;
        string sha256 = Convert.ToHexStringLower(SHA256.HashData(content));
        return new CatalogFile.Bundle($"{bundle.Key}-{sha256[..12]}.bundle", content.Length, sha256);
    }
}
