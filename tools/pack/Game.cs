/*
 * Reads a game's two settings files, its modules and its content folders, and sorts what is to be
 * packed into two CatalogPackers. The constructor does all the work in order: settings and version
 * are checked first, then the paths on the server are built, then modules and content are added.
 * It writes nothing and throws a PackException at the first mistake, so a finished Game can be
 * handed to Release. Modules go into Remote, while each content file goes into Remote or Packaged
 * by its top folder.
 */
namespace Packer;

/// <summary>One version of a game as its makers' files give it, read and checked before anything is written.</summary>
internal sealed class Game
{
    private const string Platform = "Android";
    private const string CodeBundle = "code";
    private const string ContentName = "content";

    // The launcher loads these and no others.
    private static readonly string[] s_Modules = ["Table", "gameprotocol", "GameLogicProto", "gamelogic", "GameApp"];
    /// <summary>
    /// Matched by file name before anything else is checked, so these are skipped in silence
    /// wherever they lie and don't appear in Hidden.
    /// </summary>
    private static readonly string[] s_Litter = [".DS_Store", ".gitkeep", "Thumbs.db"];

    private readonly string m_VersionsPlace;
    private readonly SortedSet<string> m_Hidden = new(StringComparer.Ordinal);

    /// <exception cref="PackException">Something is missing, wrong, or would be dropped.</exception>
    public Game(string folder, string version, IEnumerable<string> moduleFolders, IEnumerable<string> moreContent)
    {
        var config = new SettingsFile(Path.Combine(folder, "GameConfig.json"));
        var player = new SettingsFile(Path.Combine(folder, "PlayerSettings.json"));
        // The results are dropped: the calls only make sure that both texts are set before packing
        // goes on.
        player.Needed("Title");
        player.Needed("DataFolder");
        config.CheckAddress("CDNUrl");
        config.CheckAddress("ResVersionUrl");
        CheckVersion(version, config);
        string branch = config.Optional("Branch"), buildType = config.Needed("BuildType");
        // An empty branch is allowed, but each part of another one must be a plain name:
        // "dev/anna" passes, while "dev//anna" and "../anna" are refused.
        if (branch.Length > 0 && !branch.Split('/').All(Paths.IsPlainName))
        {
            throw config.Wrong("Branch", "can't name a folder on a web server.");
        }

        if (!Paths.IsPlainName(buildType))
        {
            throw config.Wrong("BuildType", "can't name a folder on a web server.");
        }

        Folder = folder;
        Version = version;
        Settings = [config.Path, player.Path];
        // The branch isn't part of this path, unlike the catalog's, so branches with the same
        // build type share one version file.
        VersionPlace = $"common/{Platform}/{buildType}.json";
        m_VersionsPlace = $"{branch}/{Platform}/{buildType}";
        // CatalogPlace reads m_VersionsPlace, so that field must be set before this line, and
        // AddModules needs Remote after it.
        Remote = new CatalogPacker(CatalogPlace(version));
        AddModules(moduleFolders);
        ContentFolders =
        [
            OwnContent(folder),
            .. moreContent.Select(more => Directory.Exists(more) ? more : throw new PackException($"There is no folder {more}.")),
        ];
        // Only the game's own folder may be absent here, as the others were checked above. All
        // folders fill the same two packers, so a key that two of them give for the same packer is
        // refused by Add.
        foreach (string content in ContentFolders.Where(Directory.Exists))
        {
            AddContent(content);
        }
    }

    public string Folder { get; }

    public string Version { get; }

    public IReadOnlyList<string> Settings { get; }

    /// <summary>The game's own <c>content/</c>, which needn't exist, and those given with <c>--content</c>.</summary>
    public IReadOnlyList<string> ContentFolders { get; }

    /// <summary>Files and folders of the content that are left out because their names begin with a dot.</summary>
    public IEnumerable<string> Hidden => m_Hidden;

    /// <summary>The path of the version file on the content server.</summary>
    public string VersionPlace { get; }

    /// <summary>
    /// Release writes this catalog unsigned into app/ and the Remote one signed into content/.
    /// </summary>
    public CatalogPacker Packaged { get; } = new("packaged");

    public CatalogPacker Remote { get; }

    /// <summary>The catalog's path as the launcher appends it to <c>CDNUrl</c>; with an empty branch, it begins with a "/".</summary>
    public string CatalogPlace(string version) => $"{m_VersionsPlace}/{version}/StreamingAssets/catalog_1.0.json";

    private static void CheckVersion(string version, SettingsFile config)
    {
        const string NoVersion = "is no version number such as 1.0.0.";
        Version app = Parse(config.Needed("AppVersion")) ?? throw config.Wrong("AppVersion", NoVersion);
        // Parts are compared as numbers, so 1.0.10 is above 1.0.9. A part left out counts as less
        // than 0: with an AppVersion of 1.0.0, version 1.0 is refused.
        if ((Parse(version) ?? throw new PackException($"\"{version}\" {NoVersion}")) < app)
        {
            throw new PackException($"Version {version} is below the \"AppVersion\" {app}: no player would ask for it.");
        }

        // TryParse alone would also take spaces and plus signs, which would then stand in the
        // catalog's path. It needs two to four parts, so "1" gives null.
        static Version? Parse(string text) =>
            text.All(c => char.IsAsciiDigit(c) || c == '.') && System.Version.TryParse(text, out Version? number) ? number : null;
    }

    // Also refused where the file system ignores case, so that a game packs the same on every system.
    private static string OwnContent(string folder) =>
        Directory.GetDirectories(folder, ContentName, new EnumerationOptions { MatchCasing = MatchCasing.CaseInsensitive })
            .FirstOrDefault(found => Path.GetFileName(found) != ContentName) is { } misspelt
            ? throw new PackException($"{misspelt} would be dropped: the folder must be named \"{ContentName}\", in lower case.")
            : Path.Combine(folder, ContentName);

    private void AddModules(IEnumerable<string> folders)
    {
        // Starts as a copy of the full list and loses each module that is found; what remains at
        // the end is missing. A module found in two folders is refused by Remote.Add, since its
        // key is taken.
        var missing = new List<string>(s_Modules);
        foreach (string file in folders.SelectMany(f => Directory.GetFiles(f, "*.dll")))
        {
            string name = Path.GetFileNameWithoutExtension(file), pdb = Path.ChangeExtension(file, "pdb");
            if (!s_Modules.Contains(name))
            {
                throw new PackException($"{file} would be dropped: players load only {string.Join(", ", s_Modules)}.");
            }

            missing.Remove(name);
            Remote.Add(CodeBundle, $"Assemblies/{name}.dll.bytes", file);
            // Symbols are optional: a module without a .pdb beside it is packed alone.
            if (File.Exists(pdb))
            {
                Remote.Add(CodeBundle, $"Assemblies/{name}.pdb.bytes", pdb);
            }
        }

        // Names just the first missing module, in the order of s_Modules.
        if (missing is [var first, ..])
        {
            throw new PackException($"There is no module {first}.dll in {string.Join(", ", folders)}.");
        }
    }

    private void AddContent(string content)
    {
        string[] files = Directory.GetFiles(content, "*", SearchOption.AllDirectories);
        foreach (string file in files.Where(f => !s_Litter.Contains(Path.GetFileName(f))))
        {
            string[] parts = Path.GetRelativePath(content, file).Split(Path.DirectorySeparatorChar);
            // Comes before the check of the layout, so a hidden file in a wrong place is left out
            // rather than refused.
            if (Array.FindIndex(parts, part => part.StartsWith('.')) is >= 0 and var hidden)
            {
                // Records the path up to the first hidden part: remote/ui/.cache/a/b.png is noted
                // as remote/ui/.cache. The set keeps one entry however many files lie below it.
                m_Hidden.Add(Path.Combine([content, .. parts[..(hidden + 1)]]));
                continue;
            }

            // At least three parts are needed. remote/ui/icons/a.png goes into bundle "ui" with
            // the key "icons/a.png", but remote/a.png names no bundle and is refused.
            if (parts is not [("packaged" or "remote") and var kind, var bundle, _, ..])
            {
                throw new PackException($"{file} would be dropped: it belongs in content/remote/BUNDLE/ or content/packaged/BUNDLE/.");
            }

            (kind == "remote" ? Remote : Packaged).Add(bundle, string.Join('/', parts[2..]), file);
        }
    }
}
