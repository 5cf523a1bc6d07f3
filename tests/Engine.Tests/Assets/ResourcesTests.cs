/*
 * Looks up files, settings and scenes by name in a temporary resource folder. The constructor
 * writes files inside and outside "inside" and registers that folder alone, so each test starts
 * with the same files and a new game loop. Scene loads advance only while a test runs the loop.
 */
namespace Engine.Tests.Assets;

public sealed class ResourcesTests : IDisposable
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("resources").FullName;
    private readonly GameLoop m_Loop = new();

    public ResourcesTests()
    {
        Write("outside.json", "{}");
        Write("inside/Settings.json", """{ "speed": 5, /* comments are fine */ }""");
        Write("inside/Broken.json", "[]");
        // "inside-out" begins with "inside", so a check that compares the paths as mere text,
        // without a separator at the end, would let this file through.
        Write("inside-out/secret.json", "{}");
        Write("inside/scenes/good.json", """{ "objects": [ { "name": "New" } ] }""");
        Write("inside/scenes/bad.json", """{ "objects": [ { "name": "New", "components": [ { "type": "Missing" } ] } ] }""");
        Resources.AddFolder(Path.Combine(m_Folder, "inside") + "/");
    }

    public void Dispose()
    {
        m_Loop.Dispose();
        Directory.Delete(m_Folder, recursive: true);
    }

    [Fact]
    public void NamesDoNotLeadOutOfTheFolders()
    {
        // A ".." is fine as long as the resolved path stays in the folder; the three names below
        // resolve to files that exist, but outside it.
        Assert.NotNull(Resources.FindFile("scenes/../Settings.json"));
        Assert.Null(Resources.FindFile("../outside.json"));
        Assert.Null(Resources.FindFile("../inside-out/secret.json"));
        Assert.Null(Resources.FindFile(Path.Combine(m_Folder, "outside.json")));
    }

    [Fact]
    public void SettingsAreReadOnceAndABrokenFileIsNamed()
    {
        Settings settings = Resources.Load<Settings>("Settings")!;
        Assert.Equal((5, "Settings"), (settings.Speed, settings.Name));
        Assert.Same(settings, Resources.Load<Settings>("Settings"));
        Assert.Null(Resources.Load<Settings>("None"));
        Assert.Contains("Broken.json", Assert.Throws<FormatException>(() => Resources.Load<Settings>("Broken")).Message);
    }

    [Fact]
    public void ANewSceneTakesThePlaceOfTheOldOneIfItCanBeBuilt()
    {
        var old = new SceneObject("Old");
        var kept = new SceneObject("Kept");
        kept.KeepOnSceneChange();
        // The component type doesn't exist, so the scene can't be built. Both old roots must still
        // be there afterwards, which means that nothing may be removed before the new scene is
        // ready.
        Task bad = m_Loop.World.LoadScene("bad");
        m_Loop.RunUntil(() => bad.IsCompleted);
        Assert.IsType<FormatException>(bad.Exception!.InnerException);
        Assert.Equal([old, kept], m_Loop.World.Roots);

        Task good = m_Loop.World.LoadScene("good");
        m_Loop.RunUntil(() => good.IsCompleted);
        // Old went with the change, while Kept was marked to stay and comes before the new root.
        Assert.Equal(["Kept", "New"], m_Loop.World.Roots.Select(r => r.Name));
        Assert.True(m_Loop.World.Find("New")!.ActiveInHierarchy);

        Task none = m_Loop.World.LoadScene("../scenes/none");
        m_Loop.RunUntil(() => none.IsCompleted);
        Assert.IsType<FileNotFoundException>(none.Exception!.InnerException);
    }

    private void Write(string path, string text)
    {
        string file = Path.Combine(m_Folder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
    }

    private sealed class Settings : ConfigurationAsset
    {
        [Stored("speed")]
        private int m_Speed;

        public int Speed => m_Speed;
    }
}
