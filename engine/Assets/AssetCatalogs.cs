using System.Security.Cryptography;
using Engine.Net;

namespace Engine.Assets;

/// <summary>
/// Loads assets by name: through the registered locators, first one first, and then from the packaged files. A name is
/// a file's path, with or without its ending. Catalogs belong to the main loop's run and are used on its thread.
/// </summary>
public static class AssetCatalogs
{
    /// <summary>The packaged file with the public key whose signature a downloaded catalog must bear.</summary>
    public const string SigningKeyFile = "catalog-key.pem";

    private const string PackagedCatalog = "catalog.json";
    private const int CatalogTimeoutSeconds = 15;
    private const int MaxCatalogBytes = 64 << 20;

    private static readonly List<IResourceLocator> s_Locators = [];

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
            if (Resources.FindFile(PackagedCatalog) is { } path)
            {
                CatalogFile file = await Task.Run(() => CatalogFile.Read(File.ReadAllBytes(path), key: null));
                AddLocator(new CatalogLocator(file, bundle => Path.Combine(Path.GetDirectoryName(path)!, bundle.Path)));
            }
        }
    }

    /// <summary>Loads a catalog, checks its signature and registers its locator.</summary>
    /// <param name="url">Where it is.</param>
    /// <param name="id">Its own id, which is signed with it: an older, validly signed catalog must not pass for it.</param>
    public static AssetOperation<IResourceLocator> LoadCatalog(string url, string id) => new(async () =>
    {
        await Initialize();
        using WebRequest request = SafeAddress.Get(url);
        request.SilenceSeconds = CatalogTimeoutSeconds;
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
        CatalogFile file = await Task.Run(() => CatalogFile.Read(request.Data, key));
        if (file.Id != id)
        {
            throw new UnsafeContentException($"The catalog is \"{file.Id}\", not \"{id}\".");
        }

        var locator = new CatalogLocator(file, Locate);
        AddLocator(locator);
        return (IResourceLocator)locator;

        string Locate(CatalogFile.Bundle bundle) => bundle.IsPackaged
            ? Resources.FindFile(bundle.Path) ?? bundle.Path
            : SafeAddress.Check(new Uri(new Uri(url), bundle.Path).AbsoluteUri).AbsoluteUri;
    });

    /// <summary>Deletes downloaded bundles, except those of the catalogs with these ids; false when one can't be deleted.</summary>
    public static AssetOperation<bool> CleanBundleCache(params IEnumerable<string> exceptCatalogs) => new(() =>
        s_Cache.Clean(s_Locators.OfType<CatalogLocator>().Where(l => exceptCatalogs.Contains(l.LocatorId)).SelectMany(l => l.Bundles)));

    /// <summary>
    /// Loads an asset, which all callers share until the last of them has released it. The result is null when there is no
    /// such name (the fault is then an <see cref="UnknownAssetException"/>), or when the load fails, which is logged.
    /// </summary>
    public static AssetOperation<T> Load<T>(string name) where T : EngineObject
    {
        var holder = new AssetHolder();
        return new AssetOperation<T>(Run, holder);

        async Task<T> Run()
        {
            try
            {
                await Initialize();
                if (holder.Load(typeof(T), name) is { } load)
                {
                    return (T)await load;
                }
            }
            catch (Exception e) when (!holder.IsReleased)
            {
                EngineConsole.Error($"The asset \"{name}\" can't be loaded: {e.Message}");
                throw;
            }

            throw new UnknownAssetException(typeof(T), name);
        }
    }

    /// <summary>Asks the locators in order; the first that knows one of the keys decides.</summary>
    internal static AssetSource? Find((AssetReader Reader, string Key)[] tries)
    {
        foreach (IResourceLocator locator in s_Locators)
        {
            AssetSource? packaged = null;
            foreach ((AssetReader reader, string key) in tries)
            {
                if (locator.Locate(key, reader.Kind, out IReadOnlyList<ResourceLocation>? locations) && locations is [var location, ..])
                {
                    BundleLocation[] bundles = [.. location.Dependencies.OfType<BundleLocation>()];
                    string place = bundles is [var bundle, ..]
                        ? $"{bundle.Sha256}/{location.InternalId}"
                        : throw new FormatException($"\"{locator.LocatorId}\" names no bundle for \"{key}\".");
                    var source = new AssetSource(reader, key, place, () => Fetch(bundles, location.InternalId));

                    // A downloaded file wins over a packaged one, even if the update gave it another file ending.
                    if (bundle.IsRemote)
                    {
                        return source;
                    }

                    packaged ??= source;
                }
            }

            if (packaged != null)
            {
                return packaged;
            }
        }

        return null;
    }

    /// <summary>Unloads everything that was loaded through the catalogs, when the main loop ends.</summary>
    internal static void Reset()
    {
        SharedAsset.EndAll(except: Resources.Holder);
        s_Locators.Clear();
        s_Cache.Dispose();
        s_Cache = new BundleCache();
        s_Initialization = null;
    }

    private static async Task<byte[]> Fetch(BundleLocation[] locations, string name)
    {
        Bundle[] bundles = await Task.WhenAll(locations.Select(s_Cache.Open));

        // Always yield, even if the worker has finished, so that the order of a game's steps doesn't depend on thread timing.
        return await Task.Run(() => bundles[0].Read(name))
            .ConfigureAwait(ConfigureAwaitOptions.ForceYielding | ConfigureAwaitOptions.ContinueOnCapturedContext);
    }
}
