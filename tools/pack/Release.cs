using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Engine;
using Engine.Assets;

namespace Packer;

/// <summary>The output folder: <c>app/</c> holds what is packaged with the player, <c>content/</c> every version for download.</summary>
internal sealed class Release(string folder)
{
    private readonly string m_App = Path.Combine(folder, "app");
    private readonly string m_Content = Path.Combine(folder, "content");

    private string PackagedCatalog => Path.Combine(m_App, "catalog.json");

    private string PublicKey => Path.Combine(m_App, AssetCatalogs.SigningKeyFile);

    /// <exception cref="PackException">It would harm the game's files, its key or its players.</exception>
    public void Add(Game game, string keyFile, bool makesKey)
    {
        CheckPlaces(game, keyFile);
        string? served = ServedCatalog(game);
        if (makesKey)
        {
            if ((File.Exists(PublicKey) || served != null) && !File.Exists(keyFile))
            {
                throw OtherKey();
            }

            SigningKey.Make(keyFile);
        }

        using ECDsa key = SigningKey.Read(keyFile);
        string publicKey = key.ExportSubjectPublicKeyInfoPem();
        if (File.Exists(PublicKey) && File.ReadAllText(PublicKey).ReplaceLineEndings("\n").Trim() != publicKey)
        {
            throw OtherKey();
        }

        // The public key may have gone into the player, along with the rest of app/.
        if (served != null)
        {
            CheckSigner(served, key);
        }

        game.Packaged.Write(PackagedCatalog, key: null);
        WholeFile.Write(PublicKey, Encoding.ASCII.GetBytes(publicKey));
        foreach (string file in game.Settings)
        {
            WholeFile.Write(Path.Combine(m_App, Path.GetFileName(file)), File.ReadAllBytes(file));
        }

        game.Remote.Write(Path.Join(m_Content, game.CatalogPlace(game.Version)), key);

        // Last, as the folder may be served meanwhile: players are sent only to what is whole.
        WholeFile.Write(Path.Join(m_Content, game.VersionPlace), JsonSerializer.SerializeToUtf8Bytes(new { cdnVersion = game.Version }));
    }

    private void CheckPlaces(Game game, string keyFile)
    {
        string source = Path.Combine(game.Folder, "content");
        if (new[] { folder, m_App, m_Content }.Any(output => Overlap(output, game.Folder) || Overlap(output, source)))
        {
            throw new PackException($"The output {folder} overlaps the game's folder {game.Folder}: choose one beside it.");
        }

        if (new[] { source, m_App, m_Content }.Any(published => Paths.IsWithin(keyFile, published)))
        {
            throw new PackException($"The key {keyFile} lies among the files that players get.");
        }

        if (game.Packaged.Files.Concat(game.Remote.Files).FirstOrDefault(file => Paths.IsWithin(file, keyFile)) is { } leak)
        {
            throw new PackException($"{leak} leads to the key {keyFile}: players would get it.");
        }

        if (!File.Exists(PackagedCatalog)
            && game.Settings.Select(f => Path.Combine(m_App, Path.GetFileName(f))).FirstOrDefault(File.Exists) is { } foreign)
        {
            throw new PackException($"{foreign} is in the way: the packer didn't write it.");
        }

        static bool Overlap(string one, string other) => Paths.IsWithin(one, other) || Paths.IsWithin(other, one);
    }

    /// <summary>The catalog that the version file sends players to; none before the first version.</summary>
    private string? ServedCatalog(Game game)
    {
        string versionFile = Path.Join(m_Content, game.VersionPlace);
        if (!File.Exists(versionFile))
        {
            return null;
        }

        // All branches share the version file: another one's players would be sent to a version that they can't find.
        string catalog = Path.Join(m_Content, game.CatalogPlace(new SettingsFile(versionFile).Needed("cdnVersion")));
        return File.Exists(catalog)
            ? catalog
            : throw new PackException($"{versionFile} is in the way: it names no version of this \"Branch\". Choose another output.");
    }

    private void CheckSigner(string catalog, ECDsa key)
    {
        try
        {
            CatalogFile.Read(File.ReadAllBytes(catalog), key);
        }
        catch (UnsafeContentException)
        {
            throw OtherKey();
        }
        catch (JsonException)
        {
            throw new PackException($"{catalog} is in the way: the packer didn't write it.");
        }
    }

    private PackException OtherKey() => new($"{folder} was packed with another key: its players would refuse this version.");
}
