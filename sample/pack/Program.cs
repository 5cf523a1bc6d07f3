/*
 * Builds the two output folders from the game's source folder and its compiled modules. Main reads
 * the settings, empties both folders, then writes the app's part with an unsigned catalog and the
 * public key, and last the remote part, whose catalog is written with the private key. The
 * settings' Branch and BuildType decide the paths under which the remote part lies.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Engine;
using Engine.Assets;

namespace Pack;

/// <summary>
/// Packs the game: <c>app/</c> holds what is packaged with the app, <c>content/</c> what players download. The private
/// key stays beside them and is made when there is none.
/// </summary>
internal static class Program
{
    private const string ResVersion = "1.2.0";

    private static int Main(string[] arguments)
    {
        // Two arguments are required; the list of modules may be empty, and then no code is
        // packed.
        if (arguments is not [var source, var output, .. var modules])
        {
            Console.Error.WriteLine("Usage: Pack <game's folder> <output folder> <module.dll>…");
            return 1;
        }

        string settingsFile = Path.Combine(source, "GameConfig.json");
        using JsonDocument settings = JsonDocument.Parse(File.ReadAllBytes(settingsFile));
        // Read before the folders are emptied: settings without one of these names throw here,
        // while the earlier output is still whole.
        string branch = settings.RootElement.GetProperty("Branch").GetString()!, buildType = settings.RootElement.GetProperty("BuildType").GetString()!;
        // Starting from empty folders keeps files of an earlier run out of the new package. The
        // key lies in the output folder itself, so it survives.
        string app = StartAnew(Path.Combine(output, "app")), content = StartAnew(Path.Combine(output, "content"));
        using ECDsa key = ReadOrMakeKey(Path.Combine(output, "signing-key.pem"));

        File.Copy(settingsFile, Path.Combine(app, "GameConfig.json"));
        File.WriteAllText(Path.Combine(app, AssetCatalogs.SigningKeyFile), key.ExportSubjectPublicKeyInfoPem());
        var packaged = new CatalogPacker("packaged");
        packaged.AddFolder(Path.Combine(source, "content", "packaged"));
        packaged.Write(Path.Combine(app, "catalog.json"), key: null);

        // The same path names the remote catalog and places it below the content folder, so both
        // uses have to change together.
        string place = $"{branch}/Android/{buildType}/{ResVersion}/StreamingAssets/catalog_1.0.json";
        var remote = new CatalogPacker(place);
        remote.AddFolder(Path.Combine(source, "content", "remote"));
        foreach (string module in modules)
        {
            string name = Path.GetFileNameWithoutExtension(module);
            remote.Add("code", $"Assemblies/{name}.dll.bytes", module);
            // The symbols are expected beside the module: bin/Game.dll also needs bin/Game.pdb,
            // and they are packed as Assemblies/Game.dll.bytes and Assemblies/Game.pdb.bytes.
            remote.Add("code", $"Assemblies/{name}.pdb.bytes", Path.ChangeExtension(module, "pdb"));
        }

        remote.Write(Path.Combine(content, place), key);
        // Tells which version is current. Its cdnVersion has to match the version folder in the
        // catalog's path, which is why both come from ResVersion.
        WholeFile.Write(Path.Combine(content, "common", "Android", $"{buildType}.json"), JsonSerializer.SerializeToUtf8Bytes(new { cdnVersion = ResVersion }));
        return 0;
    }

    private static string StartAnew(string folder)
    {
        if (Directory.Exists(folder))
        {
            Directory.Delete(folder, recursive: true);
        }

        return Directory.CreateDirectory(folder).FullName;
    }

    /// <summary>
    /// Reusing the stored key keeps new catalogs in step with apps that already carry its public
    /// half. An import replaces the key made by Create.
    /// </summary>
    private static ECDsa ReadOrMakeKey(string file)
    {
        var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        if (File.Exists(file))
        {
            key.ImportFromPem(File.ReadAllText(file));
        }
        else
        {
            WholeFile.Write(file, Encoding.ASCII.GetBytes(key.ExportPkcs8PrivateKeyPem()));
            if (!OperatingSystem.IsWindows())
            {
                File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite);
            }
        }

        return key;
    }
}
