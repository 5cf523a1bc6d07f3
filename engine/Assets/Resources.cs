using Engine.Assets;

namespace Engine;

/// <summary>The assets packaged with the app, by name: files of the resource folders without their ending.</summary>
public static class Resources
{
    private static readonly List<string> s_Folders = [Path.Combine(AppContext.BaseDirectory, "resources")];

    internal static AssetHolder Holder { get; } = new(isPackagedOnly: true);

    /// <summary>Looks there before the folders known so far.</summary>
    public static void AddFolder(string path) => s_Folders.Insert(0, Path.TrimEndingDirectorySeparator(Path.GetFullPath(path)));

    /// <summary>
    /// Loads synchronously, bypassing the catalogs, and never unloads; null when there is none of that name. Use
    /// <see cref="AssetCatalogs.Load{T}"/> for anything that an update may replace.
    /// </summary>
    public static T? Load<T>(string name) where T : EngineObject => (T?)Load(typeof(T), name);

    /// <summary>The path of a packaged file, or null. A name that leads out of the folders finds nothing.</summary>
    public static string? FindFile(string relativePath) => s_Folders
        .Where(folder => Path.GetFullPath(relativePath, folder).StartsWith(folder + Path.DirectorySeparatorChar, StringComparison.Ordinal))
        .Select(folder => Path.Combine(folder, relativePath))
        .FirstOrDefault(File.Exists);

    internal static EngineObject? Load(Type type, string name) => Holder.Load(type, name) switch
    {
        null => null,
        { IsCompleted: true } load => load.GetAwaiter().GetResult(),
        _ => throw new NotSupportedException($"The reader of \"{name}\" takes its time: load it through {nameof(AssetCatalogs)}."),
    };
}
