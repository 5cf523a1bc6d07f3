using System.Text;

namespace Engine.Assets;

/// <summary>The input of an asset reader, downloaded or packaged. Assets loaded through it live as long as the asset being read.</summary>
public sealed class AssetFile
{
    private readonly AssetSource m_Source;

    internal AssetFile(AssetSource source, byte[] bytes, SharedAsset shared)
    {
        m_Source = source;
        Bytes = bytes;
        Shared = shared;
    }

    /// <summary>The asset's name with the file's ending.</summary>
    public string Key => m_Source.Key;

    /// <summary>The type that is to be made.</summary>
    public Type Kind => m_Source.Reader.Kind;

    public byte[] Bytes { get; }

    /// <summary>The bytes read as UTF-8.</summary>
    public string Text => Encoding.UTF8.GetString(Bytes).TrimStart('\uFEFF');

    internal SharedAsset Shared { get; }

    /// <summary>Loads an asset that this one names; a name that begins with "./" or "../" goes from this file's folder.</summary>
    /// <exception cref="FileNotFoundException">There is none of that name.</exception>
    public async Task<T> Load<T>(string name) where T : EngineObject => (T)await Load(typeof(T), name);

    internal async Task<EngineObject> Load(Type type, string name)
    {
        name = Resolve(name);
        return await (Shared.Named.Load(type, name) ?? throw new FileNotFoundException($"There is no {type.Name} \"{name}\"."));
    }

    /// <summary>Loads this very file as another kind.</summary>
    internal async Task<T> LoadAs<T>() where T : EngineObject => (T)await Shared.Named.Load(m_Source with
    {
        Reader = AssetReader.Of(typeof(T)).First(r => r.Ending == m_Source.Reader.Ending),
        Fetch = () => Task.FromResult(Bytes),
    });

    private string Resolve(string name)
    {
        if (name.Split('/') is not (["." or "..", _, ..] and var steps))
        {
            return name;
        }

        List<string> path = [.. Key.Split('/')[..^1]];
        foreach (string step in steps.Where(s => s != "."))
        {
            if (step == ".." && path is [.., not ".."])
            {
                path.RemoveAt(path.Count - 1);
            }
            else
            {
                path.Add(step);
            }
        }

        return string.Join('/', path);
    }
}
