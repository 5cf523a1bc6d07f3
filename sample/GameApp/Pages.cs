using System.Text;
using Engine;
using Engine.Assets;

namespace GameApp;

/// <summary>Shows one page over the menu at a time.</summary>
public static class Pages
{
    /// <summary>Adds a scene to what is there: one of the catalog's, or one that came with the app.</summary>
    public static async Task<IReadOnlyList<SceneObject>> Show(string scene)
    {
        AssetOperation<ByteAsset> load = AssetCatalogs.Load<ByteAsset>($"Scenes/{scene}.json");
        await load;
        SceneFile file = load.Result is { } asset
            ? SceneFile.Parse(Encoding.UTF8.GetString(asset.Bytes), $"{scene}.json")
            : SceneFile.Read(Resources.FindFile($"scenes/{scene}.json") ?? throw new FileNotFoundException($"There is no page \"{scene}\"."));
        load.Release();
        return file.Build(GameLoop.Main.World);
    }

    /// <summary>Opens a page with a way back; everything that it makes goes with it.</summary>
    public static async Task Open(string scene, SceneObject menu)
    {
        World world = GameLoop.Main.World;
        HashSet<SceneObject> before = [.. world.Roots];
        menu.SetActive(false);
        try
        {
            await Show(scene);
            await (await Show("back"))[0].GetComponent<BackButton>()!.Clicked;
        }
        finally
        {
            foreach (SceneObject added in world.Roots.Where(r => !before.Contains(r)).ToArray())
            {
                added.DestroyNow();
            }

            menu.SetActive(true);
        }
    }
}
