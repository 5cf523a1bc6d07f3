using System.Security.Cryptography;
using Engine.Graphics;
using Engine.Net;

namespace Engine.Assets;

/// <summary>
/// Loads assets by key through the registered locators, first one first. Catalogs belong to the main loop's run and are
/// used on its thread.
/// </summary>
public static class AssetCatalogs
{
    /// <summary>The packaged file with the public key whose signature a downloaded catalog must bear.</summary>
    public const string SigningKeyFile = "catalog-key.pem";

    private const string PackagedCatalog = "catalog.json";
    private const int CatalogTimeoutSeconds = 15;
    private const int MaxCatalogBytes = 64 << 20;

    private static readonly List<IResourceLocator> s_Locators = [];
    private static readonly Dictionary<Type, Func<byte[], string, EngineObject>> s_Readers = new()
    {
        [typeof(ByteAsset)] = (bytes, _) => new ByteAsset(bytes),
        [typeof(Texture2D)] = (bytes, name) => Texture2D.FromPicture(bytes, name),
        [typeof(Sprite)] = (bytes, name) => new Sprite(Texture2D.FromPicture(bytes, name)),
    };

    private static BundleCache s_Cache = new();
    private static Task? s_Initialization;

    public static IReadOnlyList<IResourceLocator> Locators => s_Locators;

    public static void AddLocator(IResourceLocator locator) => s_Locators.Add(locator);

    public static void RemoveLocator(IResourceLocator locator) => s_Locators.Remove(locator);

    /// <summary>Registers the packaged catalog; once, however often it is called.</summary>
    public static Task Initialize()
    {
        return s_Initialization ??= Register();

        static async Task Register()
        {
            GameLoop.Main.Closing += Reset;
            if (Resources.FindFile(PackagedCatalog) is { } path)
            {
                CatalogFile file = CatalogFile.Read(await File.ReadAllBytesAsync(path), key: null);
                AddLocator(new CatalogLocator(file, bundle => Path.Combine(Path.GetDirectoryName(path)!, bundle.Path)));
            }
        }
    }

    /// <summary>Loads a catalog, checks its signature and registers its locator.</summary>
    /// <param name="url">Where it is.</param>
    /// <param name="id">Its own id, which is signed with it: an older catalog of the game's makers must not pass for this one.</param>
    public static AssetOperation<IResourceLocator> LoadCatalog(string url, string id) => new(async () =>
    {
        await Initialize();
        Uri address = SafeAddress.Check(url);
        using var request = WebRequest.Get(url);
        request.TimeoutSeconds = CatalogTimeoutSeconds;
        request.MaxResponseBytes = MaxCatalogBytes;
        await request.Send().Task;
        if (request.Outcome != WebRequestOutcome.Success)
        {
            throw new IOException(request.Error);
        }

        string keyFile = Resources.FindFile(SigningKeyFile)
            ?? throw new UnsafeContentException($"The app has no {SigningKeyFile} to check downloaded catalogs with.");
        using var key = ECDsa.Create();
        key.ImportFromPem(await File.ReadAllTextAsync(keyFile));
        CatalogFile file = CatalogFile.Read(request.Data, key);
        if (file.Id != id)
        {
            throw new UnsafeContentException($"The catalog is \"{file.Id}\", not \"{id}\".");
        }

        var locator = new CatalogLocator(file, Locate);
        AddLocator(locator);
        return (IResourceLocator)locator;

        string Locate(CatalogFile.Bundle bundle) => bundle.IsPackaged
            ? Resources.FindFile(bundle.Path) ?? bundle.Path
            : SafeAddress.Check(new Uri(address, bundle.Path).AbsoluteUri).AbsoluteUri;
    });

    /// <summary>Deletes downloaded bundles, except those of the catalogs with these ids; false when one can't be deleted.</summary>
    public static AssetOperation<bool> CleanBundleCache(params IEnumerable<string> exceptCatalogs) => new(() =>
        s_Cache.Clean(s_Locators.OfType<CatalogLocator>().Where(l => exceptCatalogs.Contains(l.LocatorId)).SelectMany(l => l.Bundles)));

    /// <summary>Loads an asset; the result is none when there is no such key, or when it can't be had, which is logged.</summary>
    public static AssetOperation<T> Load<T>(string key) where T : EngineObject => new(async () =>
    {
        await Initialize();
        IReadOnlyList<ResourceLocation>? locations = null;
        if (!s_Locators.Exists(l => l.Locate(key, typeof(T), out locations)) || locations is not [var location, ..])
        {
            throw new KeyNotFoundException($"No catalog knows \"{key}\".");
        }

        try
        {
            if (!s_Readers.TryGetValue(typeof(T), out Func<byte[], string, EngineObject>? read))
            {
                throw new NotSupportedException($"Nothing reads a {typeof(T).Name} from a bundle.");
            }

            Bundle[] bundles = await Task.WhenAll(location.Dependencies.Cast<BundleLocation>().Select(s_Cache.Open));
            byte[] bytes = await Task.Run(() => bundles[0].Read(location.InternalId));
            EngineObject asset = read(bytes, key);
            asset.Name = Path.GetFileName(key);
            return (T)asset;
        }
        catch (Exception e)
        {
            EngineConsole.Error($"The asset \"{key}\" can't be loaded: {e.Message}");
            throw;
        }
    });

    private static void Reset()
    {
        GameLoop.Main.Closing -= Reset;
        s_Locators.Clear();
        s_Cache.Dispose();
        s_Cache = new BundleCache();
        s_Initialization = null;
    }
}
