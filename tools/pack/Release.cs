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
    public void Add(Game game, string keyFile, bool makesKey, bool replaces)
    {
        CheckPlaces(game, keyFile);
        string? served = ServedVersion(game);
        if (!replaces && IsOut(game, served))
        {
            throw new PackException($"Version {game.Version} is in {folder} already, and players may be using it: raise --version.");
        }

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

        // app/ and its public key may have been moved into the player, so check against the served catalog too.
        if (served != null)
        {
            CheckSigner(CatalogOf(game, served), key);
        }

        DeletePartialFiles();
        game.Packaged.Write(PackagedCatalog, key: null);
        WholeFile.Write(PublicKey, Encoding.ASCII.GetBytes(publicKey));
        foreach (string file in game.Settings)
        {
            WholeFile.Write(Path.Combine(m_App, Path.GetFileName(file)), File.ReadAllBytes(file));
        }

        game.Remote.Write(CatalogOf(game, game.Version), key);

        // Last, as the folder may be served meanwhile: players are sent only to what is whole.
        WholeFile.Write(Path.Join(m_Content, game.VersionPlace), JsonSerializer.SerializeToUtf8Bytes(new { cdnVersion = game.Version }));
    }

    private string CatalogOf(Game game, string version) => Path.Join(m_Content, game.CatalogPlace(version));

    private void CheckPlaces(Game game, string keyFile)
    {
        if (new[] { folder, m_App, m_Content }.Any(output => Overlap(output, game.Folder)))
        {
            throw new PackException($"The output {folder} overlaps the game's folder {game.Folder}: choose one beside it.");
        }

        if (game.ContentFolders.FirstOrDefault(content => Overlap(m_App, content) || Overlap(m_Content, content)) is { } source)
        {
            throw new PackException($"The output {folder} overlaps the content folder {source}: choose one beside it.");
        }

        if (game.ContentFolders.Concat([m_App, m_Content]).Any(published => Paths.IsWithin(keyFile, published)))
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

    /// <summary>The version that the version file sends players to; null before the first one.</summary>
    private string? ServedVersion(Game game)
    {
        string versionFile = Path.Join(m_Content, game.VersionPlace);
        if (!File.Exists(versionFile))
        {
            return null;
        }

        // All branches share the version file: packing another branch here would send its players to a version that they lack.
        string version = new SettingsFile(versionFile).Needed("cdnVersion");
        return File.Exists(CatalogOf(game, version))
            ? version
            : throw new PackException($"{versionFile} is in the way: it names no version of this \"Branch\". Choose another output.");
    }

    private bool IsOut(Game game, string? served)
    {
        string catalog = CatalogOf(game, game.Version);
        if (!File.Exists(catalog))
        {
            return false;
        }

        // A catalog ahead of the version file is left by an interrupted run, but also by going back to an earlier version.
        // The two look alike, so such a version may be finished with the same content, and never changed.
        bool isAhead = !Version.TryParse(served, out Version? current) || Version.Parse(game.Version) > current;
        return !(isAhead && game.Remote.HasSameBundlesAs(catalog));
    }

    /// <summary>Removes the half-written files of interrupted runs, whichever version they belonged to.</summary>
    private void DeletePartialFiles()
    {
        var everywhere = new EnumerationOptions { RecurseSubdirectories = true };
        foreach (string output in new[] { m_App, m_Content }.Where(Directory.Exists))
        {
            foreach (string file in Directory.GetFiles(output, "*", everywhere).Where(WholeFile.IsPartial))
            {
                File.Delete(file);
            }
        }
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
