using System.Text.Json;
using Engine;
using Engine.Assets;

namespace Table;

/// <summary>The game's data, from the catalog's files.</summary>
public static class GameTables
{
    /// <summary>The game's texts by key.</summary>
    public static Dictionary<string, string> Texts { get; private set; } = [];

    /// <summary>The pages that the menu offers, in their order.</summary>
    public static PageRow[] Pages { get; private set; } = [];

    public static async Task Load()
    {
        Texts = await Read<Dictionary<string, string>>("texts");
        Pages = await Read<PageRow[]>("pages");
    }

    private static async Task<T> Read<T>(string name)
    {
        AssetOperation<ByteAsset> load = AssetCatalogs.Load<ByteAsset>($"Tables/{name}.json");
        await load;
        return JsonSerializer.Deserialize<T>((load.Result ?? throw new FileNotFoundException($"The game has no table \"{name}\".")).Bytes, JsonSerializerOptions.Web)!;
    }
}
