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
        AssetOperation<ByteAsset> texts = AssetCatalogs.Load<ByteAsset>("Tables/texts.json");
        AssetOperation<PageTable> pages = AssetCatalogs.Load<PageTable>("Tables/pages");
        await texts;
        await pages;
        Texts = JsonSerializer.Deserialize<Dictionary<string, string>>((texts.Result ?? throw texts.Fault!).Bytes)!;
        texts.Release();

        // This one is never released: it holds the pages' pictures.
        Pages = (pages.Result ?? throw pages.Fault!).Pages;
    }

    private sealed class PageTable : ConfigurationAsset
    {
        [Stored("pages")]
        public PageRow[] Pages = [];
    }
}
