/*
 * Reads or makes the ECDSA key file that Release signs with. Make refuses to replace a file, since
 * a lost key can't be made again; Read returns a key that the caller must dispose.
 */
using System.Security.Cryptography;

namespace Packer;

/// <summary>The private key that signs a game's catalogs. Installed players accept no other.</summary>
internal static class SigningKey
{
    public static ECDsa Read(string file)
    {
        if (!File.Exists(file))
        {
            throw new PackException($"There is no key {file}. For a game that nobody has installed yet, --new-key makes one.");
        }

        var key = ECDsa.Create();
        try
        {
            key.ImportFromPem(File.ReadAllText(file));

            // ImportFromPem accepts a public key too; signing proves that this is a private one.
            key.SignData([], HashAlgorithmName.SHA256);
            return key;
        }
        catch (Exception e) when (e is ArgumentException or CryptographicException)
        {
            // The caller gets no key on this path, so it is released here.
            key.Dispose();
            throw new PackException($"{file} holds no private ECDSA key.");
        }
    }

    public static void Make(string file)
    {
        if (File.Exists(file))
        {
            throw new PackException($"The key {file} is there already: leave out --new-key.");
        }

        // CreateNew fails if the file has appeared since the check above, so an existing key isn't
        // overwritten.
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
        {
            // Only the owner may read or write the key, from the moment it is created. Setting
            // this property on Windows throws, hence the condition.
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        }

        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        using var writer = new StreamWriter(file, options);
        writer.WriteLine(key.ExportPkcs8PrivateKeyPem());
    }
}
