/*
 * Packs small catalogs and bundles into a temporary folder, serves them from a local server and
 * checks what the asset loader accepts, caches and cleans. The constructor writes the public key
 * into a resources folder, packs "first" with the private one and then starts the server and the
 * loop. A test changes files on the server's or the cache's side, starts an operation and lets
 * Wait run the loop until it ends. Each test has its own folder and key, as xUnit makes a new
 * instance for it.
 */
using System.Security.Cryptography;
using System.Text;
using DevServer;
using DevServer.Content;
using Engine.Assets;

namespace Engine.Tests.Assets;

/// <summary>Catalogs and bundles from a real server: what is signed and whole is used, and nothing else.</summary>
public sealed class AssetCatalogTests : IDisposable
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("assets").FullName;
    private readonly ECDsa m_Key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
    private readonly LocalServer m_Server;
    private readonly GameLoop m_Loop;

    private string Content => Path.Combine(m_Folder, "content");

    private string Url => $"{m_Server.Address}/content/catalog.json?t=1";

    public AssetCatalogTests()
    {
        AppFacts.DataFolder = Path.Combine(m_Folder, "data");
        string resources = Directory.CreateDirectory(Path.Combine(m_Folder, "resources")).FullName;
        // The loader checks signatures against this key, so a catalog signed with m_Key passes.
        File.WriteAllText(Path.Combine(resources, AssetCatalogs.SigningKeyFile), m_Key.ExportSubjectPublicKeyInfoPem());
        Resources.AddFolder(resources);
        Pack("first", m_Key);
        m_Server = LocalServer.StartAsync(more: endpoints => endpoints.MapContent(Content)).GetAwaiter().GetResult();
        m_Loop = new GameLoop();
    }

    public void Dispose()
    {
        // Loop and server end before the folder that they read from is deleted.
        m_Loop.Dispose();
        m_Server.DisposeAsync().AsTask().GetAwaiter().GetResult();
        Directory.Delete(m_Folder, recursive: true);
    }

    [Fact]
    public void LoadsAssetsOnceFromTheNetworkAndThenFromTheCache()
    {
        Assert.Equal("first", Wait(AssetCatalogs.LoadCatalog(Url, "first")).Result!.LocatorId);
        Assert.Equal("one", Text("texts/one.txt"));
        Assert.Null(Wait(AssetCatalogs.Load<ByteAsset>("texts/none.txt")).Result);

        // The whole bundle was fetched for one.txt, so two.txt still loads after the server has
        // lost it. The bundle "more" was not fetched yet, so its asset can't be had once the file
        // is gone.
        File.Delete(Bundle("texts"));
        Assert.Equal("two", Text("texts/two.txt"));
        Assert.Null(Text("other.txt", deleteFirst: "more"));
    }

    [Theory]
    [InlineData("signed by another", "signature is not that")]
    [InlineData("another of the same makers", "The catalog is \"older\"")]
    [InlineData("unsigned", "not signed")]
    [InlineData("changed", "signature is not that")]
    [InlineData("no catalog", "no catalog")]
    [InlineData("missing", "404")]
    [InlineData("plain http", "no https address")]
    public void RefusesACatalogThatNothingProves(string kind, string fault)
    {
        string file = Path.Combine(Content, "catalog.json");
        switch (kind)
        {
            case "signed by another":
                using (var other = ECDsa.Create(ECCurve.NamedCurves.nistP256))
                {
                    Pack("first", other);
                }

                break;
            // The signature is right here; the catalog's id "older" is not the "first" that was
            // asked for.
            case "another of the same makers":
                Pack("older", m_Key);
                break;
            case "unsigned":
                Pack("first", null);
                break;
            case "changed":
                File.WriteAllText(file, File.ReadAllText(file).Replace("texts/one.txt", "texts/six.txt"));
                break;
            case "no catalog":
                File.WriteAllText(file, "[]");
                break;
            case "missing":
                File.Delete(file);
                break;
        }

        string url = kind == "plain http" ? "http://cdn.example/catalog.json" : Url;
        AssetOperation<IResourceLocator> load = Wait(AssetCatalogs.LoadCatalog(url, "first"));

        Assert.Equal(AssetStatus.Failed, load.Status);
        Assert.Contains(fault, load.Fault!.Message);
        Assert.Empty(AssetCatalogs.Locators);
    }

    [Fact]
    public void RefusesAChangedBundleWhereverItWasChanged()
    {
        Wait(AssetCatalogs.LoadCatalog(Url, "first"));
        byte[] good = File.ReadAllBytes(Bundle("texts"));
        byte[] bad = [.. good];
        // Flips one bit in the middle, which leaves the length as it was.
        bad[good.Length / 2] ^= 1;

        File.WriteAllBytes(Bundle("texts"), bad);
        Assert.Null(Text("texts/one.txt"));
        // The bundle that failed its check must not be kept for the next load.
        Assert.Empty(Directory.GetFiles(Path.Combine(AppFacts.DataFolder, "Bundles")));

        // A damaged copy in the cache is replaced.
        File.WriteAllBytes(Bundle("texts"), good);
        // A bundle is cached under the lower-case hex SHA-256 of its bytes, so the bad copy lies
        // where the good one is looked for.
        WholeFile.Write(Path.Combine(AppFacts.DataFolder, "Bundles", Convert.ToHexStringLower(SHA256.HashData(good))), bad);
        Assert.Equal("one", Text("texts/one.txt"));
    }

    [Fact]
    public void CleansTheCacheExceptForTheCatalogsNamed()
    {
        Wait(AssetCatalogs.LoadCatalog(Url, "first"));
        Text("texts/one.txt");
        Text("other.txt");
        string[] Kept() => Directory.GetFiles(Path.Combine(AppFacts.DataFolder, "Bundles"));
        Assert.Equal(2, Kept().Length);

        // "second" holds the same texts but lacks other.txt, so cleaning for it alone must drop
        // the bundle "more" and keep "texts".
        Pack("second", m_Key, withOther: false);
        Wait(AssetCatalogs.LoadCatalog(Url, "second"));

        // Another running copy of the app is about to keep a bundle, and one ended in the middle long ago.
        string writing = Path.Combine(AppFacts.DataFolder, "Bundles", $"{Guid.NewGuid():N}.part");
        string left = Path.Combine(AppFacts.DataFolder, "Bundles", $"{Guid.NewGuid():N}.part");
        File.WriteAllText(writing, "");
        File.WriteAllText(left, "");
        File.SetLastWriteTimeUtc(left, DateTime.UtcNow.AddDays(-1));
        Assert.True(Wait(AssetCatalogs.CleanBundleCache("second")).Result);
        // What stays is the texts bundle and the fresh .part file; the .part file that is a day
        // old goes along with "more".
        Assert.Equal(2, Kept().Length);
        Assert.Contains(writing, Kept());
        // Removed by hand so that the last check is about bundles alone.
        File.Delete(writing);
        Assert.True(Wait(AssetCatalogs.CleanBundleCache()).Result);
        Assert.Empty(Kept());
    }

    [Fact]
    public void ACacheThatCantBeWrittenOnlyCostsADownload()
    {
        // A file in the folder's place stops everybody, an administrator too.
        File.WriteAllText(Path.Combine(AppFacts.DataFolder, "Bundles"), "");
        Wait(AssetCatalogs.LoadCatalog(Url, "first"));
        Assert.Equal("one", Text("texts/one.txt"));
    }

    [Fact]
    public void CleaningTellsOfFilesThatItCantDelete()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Needs a folder whose files nobody can delete.");
        Directory.CreateSymbolicLink(Path.Combine(AppFacts.DataFolder, "Bundles"), "/proc/self/fdinfo");
        AssetOperation<bool> clean = Wait(AssetCatalogs.CleanBundleCache());
        // The operation itself succeeds; the false result tells that files were left.
        Assert.Equal((AssetStatus.Succeeded, false), (clean.Status, clean.Result));
    }

    [Fact]
    public void ThePackagedCatalogIsThereFromTheStart()
    {
        // Unsigned, and accepted all the same because it comes from the resources folder and not
        // from the server.
        Pack("packaged", null, folder: Path.Combine(m_Folder, "resources"));
        Task initialization = AssetCatalogs.Initialize();
        m_Loop.RunUntil(() => initialization.IsCompleted);

        Assert.Equal(["packaged"], AssetCatalogs.Locators.Select(l => l.LocatorId));
        Assert.Equal("one", Text("texts/one.txt"));
    }

    /// <summary>
    /// Single throws unless just one file matches, whatever follows the name.
    /// </summary>
    private string Bundle(string name) => Directory.GetFiles(Content, $"{name}-*.bundle").Single();

    private string? Text(string asset, string? deleteFirst = null)
    {
        if (deleteFirst != null)
        {
            File.Delete(Bundle(deleteFirst));
        }

        // A failed load and an unknown asset both give null here.
        return Wait(AssetCatalogs.Load<ByteAsset>(asset)).Result is { } bytes ? Encoding.UTF8.GetString(bytes.Bytes) : null;
    }

    private AssetOperation<T> Wait<T>(AssetOperation<T> operation)
    {
        // Failed operations are returned as well, so a test has to look at the status or the
        // result.
        m_Loop.RunUntil(() => operation.Status != AssetStatus.Running);
        return operation;
    }

    /// <summary>
    /// A null signer leaves the catalog unsigned, and another call for the same folder replaces its
    /// catalog.json.
    /// </summary>
    private void Pack(string id, ECDsa? signer, bool withOther = true, string? folder = null)
    {
        string File(string text)
        {
            string file = Path.Combine(m_Folder, text);
            // The full name is needed, since the local function File hides the class.
            System.IO.File.WriteAllText(file, text);
            return file;
        }

        var packer = new CatalogPacker(id);
        packer.Add("texts", "texts/one.txt", File("one"));
        packer.Add("texts", "texts/two.txt", File("two"));
        if (withOther)
        {
            packer.Add("more", "other.txt", File("other"));
        }

        packer.Write(Path.Combine(folder ?? Content, "catalog.json"), signer);
    }
}
