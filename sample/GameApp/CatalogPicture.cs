using CustomUi;
using Engine;
using Engine.Assets;
using Engine.Graphics;

namespace GameApp;

/// <summary>Shows a picture of the catalog, and so the newest there is.</summary>
[Requires(typeof(CustomImage))]
public sealed class CatalogPicture : Component
{
    [Stored]
    private string m_Key = "";

    /// <summary>Whether the picture is there, or can't be had.</summary>
    public bool IsLoaded { get; private set; }

    public string Key
    {
        get => m_Key;
        set
        {
            m_Key = value;
            Load(value).Forget();
        }
    }

    protected override void OnCreate()
    {
        if (m_Key.Length > 0)
        {
            Load(m_Key).Forget();
        }
    }

    private async Task Load(string key)
    {
        AssetOperation<Sprite> load = AssetCatalogs.Load<Sprite>(key);
        await load;
        if (!IsDestroyed && key == m_Key)
        {
            CustomImage image = GetComponent<CustomImage>()!;
            image.Sprite = load.Result;
            image.Enabled = true;
            IsLoaded = true;
        }
    }
}
