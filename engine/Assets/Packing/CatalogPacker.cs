using System.IO.Compression;
using System.Security.Cryptography;

namespace Engine.Assets;

/// <summary>Packs files into bundles and writes the catalog that names them.</summary>
/// <param name="id">For a catalog that is to be downloaded, its place on the content network.</param>
public sealed class CatalogPacker(string id)
{
    // The same files give the same bundle, so that players download only what has changed.
    private static readonly DateTimeOffset s_NoTime = new(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);

    private readonly SortedDictionary<string, SortedDictionary<string, string>> m_Bundles = new(StringComparer.Ordinal);

    /// <summary>Adds a file to a bundle; it is loaded by the key.</summary>
    public void Add(string bundle, string key, string file)
    {
        if (!m_Bundles.TryGetValue(bundle, out SortedDictionary<string, string>? files))
        {
            m_Bundles[bundle] = files = new(StringComparer.Ordinal);
        }

        files.Add(key, file);
    }

    /// <summary>Adds a folder's files as <c>bundle/key</c>: the first folder of each path names the bundle, the rest the key.</summary>
    public void AddFolder(string folder)
    {
        foreach (string file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories))
        {
            string[] parts = Path.GetRelativePath(folder, file).Replace(Path.DirectorySeparatorChar, '/').Split('/', 2);
            if (parts is [var bundle, var key])
            {
                Add(bundle, key, file);
            }
        }
    }

    /// <summary>Writes the bundles beside the catalog.</summary>
    /// <param name="catalogPath">Where the catalog goes.</param>
    /// <param name="key">Signs a catalog that is to be downloaded; one packaged with the app needs no signature.</param>
    public void Write(string catalogPath, ECDsa? key)
    {
        catalogPath = Path.GetFullPath(catalogPath);
        string folder = Path.GetDirectoryName(catalogPath)!;
        var bundles = new Dictionary<string, CatalogFile.Bundle>();
        foreach ((string name, SortedDictionary<string, string> files) in m_Bundles)
        {
            byte[] content = Zip(files);
            string sha256 = Convert.ToHexStringLower(SHA256.HashData(content));
            string path = $"{name}-{sha256[..12]}.bundle";
            WholeFile.Write(Path.Combine(folder, path), content);
            bundles.Add(name, new CatalogFile.Bundle(path, content.Length, sha256));
        }

        var assets = m_Bundles.SelectMany(b => b.Value.Keys.Select(k => (Key: k, Bundle: b.Key))).ToDictionary(a => a.Key, a => new[] { a.Bundle });
        WholeFile.Write(catalogPath, new CatalogFile(id, bundles, assets).Write(key));
    }

    private static byte[] Zip(SortedDictionary<string, string> files)
    {
        using var content = new MemoryStream();
        using (var archive = new ZipArchive(content, ZipArchiveMode.Create))
        {
            foreach ((string key, string file) in files)
            {
                ZipArchiveEntry entry = archive.CreateEntry(key);
                entry.LastWriteTime = s_NoTime;
                using Stream target = entry.Open();
                using FileStream source = File.OpenRead(file);
                source.CopyTo(target);
            }
        }

        return content.ToArray();
    }
}
