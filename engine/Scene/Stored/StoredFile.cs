using System.Text.Json.Nodes;
using Engine.Assets;

namespace Engine;

/// <summary>Reads stored fields from an asset's file, in two passes: the first finds the assets to wait for.</summary>
internal static class StoredFile
{
    public static async Task<T> Read<T>(AssetFile file, T target) where T : class
    {
        JsonObject json = StoredReader.Parse(file.Text, file.Key);
        Func<Type, string, EngineObject?> find = await LoadNamed(file, reader => reader.Fill(target.GetType(), target: null, json));
        new StoredReader(file.Key, find).Fill(target, json);
        return target;
    }

    /// <summary>Loads in parallel every asset that the survey pass finds named, and returns a lookup for them.</summary>
    public static async Task<Func<Type, string, EngineObject?>> LoadNamed(AssetFile file, Action<StoredReader> survey)
    {
        var reader = new StoredReader(file.Key, (_, _) => null) { Wanted = [] };
        survey(reader);
        var loads = reader.Wanted.Keys.ToDictionary(name => name, name => file.Load(name.Type, name.Name));
        var assets = new Dictionary<(Type, string), EngineObject>();
        foreach (((Type, string) name, Task<EngineObject> load) in loads)
        {
            try
            {
                assets.Add(name, await load);
            }
            catch (Exception e)
            {
                throw reader.Error(reader.Wanted[name], e.Message, e);
            }
        }

        return (type, name) => assets.GetValueOrDefault((type, name));
    }
}
