using Engine.Graphics;
using Engine.Ui;

namespace Engine;

/// <summary>The assets packaged with the app, by name: files of the resource folders without their ending.</summary>
public static class Resources
{
    private static readonly List<string> s_Folders = [Path.Combine(AppContext.BaseDirectory, "resources")];
    private static readonly Dictionary<(Type Type, string Name), EngineObject> s_Loaded = [];
    private static readonly (Type Type, string Extension, Func<Type, string, EngineObject> Load)[] s_Loaders =
    [
        (typeof(ConfigurationAsset), ".json", ReadConfiguration),
        (typeof(Texture2D), ".png", (_, file) => Texture2D.FromPicture(File.ReadAllBytes(file), file)),
        (typeof(Sprite), ".sprite.json", (_, file) => SpriteFile.Load(file)),
        (typeof(Sprite), ".png", (_, file) => new Sprite(Texture2D.FromPicture(File.ReadAllBytes(file), file))),
        (typeof(Font), ".ttf", (_, file) => Font.FromFile(file)),
        (typeof(Shader), ".glsl", (_, file) => Shader.FromGlsl(file, File.ReadAllText(file))),
        (typeof(Shader), ".sksl", (_, file) => Shader.FromUiFilter(file, File.ReadAllText(file))),
    ];

    /// <summary>Looks there before the folders known so far.</summary>
    public static void AddFolder(string path)
    {
        s_Folders.Insert(0, Path.TrimEndingDirectorySeparator(Path.GetFullPath(path)));
        s_Loaded.Clear();
    }

    /// <summary>Each asset is loaded once; null when there is none of that name.</summary>
    public static T? Load<T>(string name) where T : EngineObject => (T?)Load(typeof(T), name);

    /// <summary>The path of a packaged file, or null. A name that leads out of the folders finds nothing.</summary>
    public static string? FindFile(string relativePath) => s_Folders
        .Where(folder => Path.GetFullPath(relativePath, folder).StartsWith(folder + Path.DirectorySeparatorChar, StringComparison.Ordinal))
        .Select(folder => Path.Combine(folder, relativePath))
        .FirstOrDefault(File.Exists);

    internal static EngineObject? Load(Type type, string name)
    {
        if (s_Loaded.TryGetValue((type, name), out EngineObject? loaded) && loaded.IsAlive())
        {
            return loaded;
        }

        foreach ((Type loadedType, string extension, Func<Type, string, EngineObject> load) in s_Loaders)
        {
            if (loadedType.IsAssignableFrom(type) && FindFile(name + extension) is { } file)
            {
                EngineObject asset = load(type, file);
                asset.Name = Path.GetFileName(name);
                return s_Loaded[(type, name)] = asset;
            }
        }

        return null;
    }

    private static EngineObject ReadConfiguration(Type type, string file)
    {
        var asset = (EngineObject)Activator.CreateInstance(type, nonPublic: true)!;
        new StoredReader(file, (_, _) => null).Fill(asset, StoredReader.Parse(File.ReadAllText(file), file));
        return asset;
    }
}
