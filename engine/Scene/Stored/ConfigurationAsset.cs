using Engine.Assets;

namespace Engine;

/// <summary>A stored asset: a class with stored fields, and a JSON file that sets them and may name other assets.</summary>
public abstract class ConfigurationAsset : EngineObject
{
    [AssetReader(".json")]
    private static Task<ConfigurationAsset> Read(AssetFile file) =>
        StoredFile.Read(file, (ConfigurationAsset)Activator.CreateInstance(file.Kind, nonPublic: true)!);
}
