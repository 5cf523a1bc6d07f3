using System.IO.Compression;
using System.Security.Cryptography;

namespace Engine.Assets;

/// <summary>An open bundle: a zip file whose content has been checked.</summary>
internal sealed class Bundle : IDisposable
{
    private readonly ZipArchive m_Archive;

    private Bundle(Stream content) => m_Archive = new ZipArchive(content, ZipArchiveMode.Read);

    /// <summary>The checked file stays open, and may still be deleted, on Windows too.</summary>
    public static Bundle Open(string path, BundleLocation expected) =>
        Open(new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete), expected);

    /// <summary>Opens the content, which is now the bundle's, if it is the bundle that the catalog means.</summary>
    /// <exception cref="UnsafeContentException">It is another.</exception>
    public static Bundle Open(Stream content, BundleLocation expected)
    {
        try
        {
            if (content.Length != expected.Size || Convert.ToHexStringLower(SHA256.HashData(content)) != expected.Sha256)
            {
                throw new UnsafeContentException($"\"{expected.InternalId}\" is not the bundle that the catalog names.");
            }

            content.Position = 0;
            return new Bundle(content);
        }
        catch
        {
            content.Dispose();
            throw;
        }
    }

    public byte[] Read(string name)
    {
        lock (m_Archive)
        {
            ZipArchiveEntry entry = m_Archive.GetEntry(name) ?? throw new FileNotFoundException($"The bundle holds no \"{name}\".");
            using Stream content = entry.Open();
            byte[] bytes = new byte[entry.Length];
            content.ReadExactly(bytes);
            return bytes;
        }
    }

    public void Dispose() => m_Archive.Dispose();
}
