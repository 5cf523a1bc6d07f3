using System.IO.Compression;
using System.Security.Cryptography;

namespace Engine.Assets;

/// <summary>An open bundle: a zip file whose content has been checked.</summary>
internal sealed class Bundle : IDisposable
{
    private readonly ZipArchive m_Archive;

    /// <param name="content">Already verified; the bundle takes ownership of the stream.</param>
    public Bundle(Stream content)
    {
        try
        {
            m_Archive = new ZipArchive(content, ZipArchiveMode.Read);
        }
        catch
        {
            content.Dispose();
            throw;
        }
    }

    /// <summary>Opens the file if it is the bundle that the catalog means.</summary>
    /// <exception cref="UnsafeContentException">The file's hash doesn't match.</exception>
    public static Bundle Open(string path, BundleLocation expected)
    {
        FileStream content = OpenFile(path);
        try
        {
            Check(SHA256.HashData(content), expected);
            return new Bundle(content);
        }
        catch
        {
            content.Dispose();
            throw;
        }
    }

    /// <summary>The file may be deleted while it is open, on Windows too.</summary>
    public static FileStream OpenFile(string path) => new(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete);

    /// <exception cref="UnsafeContentException">The hash doesn't match the catalog's.</exception>
    public static void Check(byte[] sha256, BundleLocation expected)
    {
        if (Convert.ToHexStringLower(sha256) != expected.Sha256)
        {
            throw new UnsafeContentException($"\"{expected.InternalId}\" is not the bundle that the catalog names.");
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

    public void Dispose()
    {
        lock (m_Archive)
        {
            m_Archive.Dispose();
        }
    }
}
