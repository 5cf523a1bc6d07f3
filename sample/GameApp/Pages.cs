using Engine;

namespace GameApp;

/// <summary>Shows one page over the menu at a time.</summary>
public static class Pages
{
    private static bool s_IsOpen;

    /// <summary>Opens a page with a way back; everything that it makes goes with it.</summary>
    public static async Task Open(string scene, SceneObject menu)
    {
        // The menu stays, and may be clicked, until the page has been downloaded.
        if (s_IsOpen)
        {
            return;
        }

        s_IsOpen = true;
        World world = GameLoop.Main.World;
        HashSet<SceneObject> before = [.. world.Roots];
        try
        {
            await world.AddScene(scene);
            menu.SetActive(false);

            // A page may load other scenes in its own place.
            menu.KeepOnSceneChange();
            SceneObject back = (await world.AddScene("back"))[0];
            back.KeepOnSceneChange();
            await back.GetComponent<BackButton>()!.Clicked;
        }
        finally
        {
            foreach (SceneObject added in world.Roots.Where(r => !before.Contains(r)).ToArray())
            {
                added.DestroyNow();
            }

            menu.SetActive(true);
            s_IsOpen = false;
        }
    }
}
