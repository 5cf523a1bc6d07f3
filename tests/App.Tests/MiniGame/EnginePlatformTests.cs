using Engine;
using MinigameApiAdapter;

namespace App.Tests.MiniGame;

public sealed class EnginePlatformTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("platform").FullName;
    private readonly List<string> errors = [];
    private readonly IPlatformInterfaces platform = PlatformInterfaces.Current;

    public EnginePlatformTests()
    {
        AppFacts.DataFolder = Path.Combine(folder, "data");
        EngineConsole.Written += Note;
    }

    public void Dispose()
    {
        EngineConsole.Written -= Note;
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void FilesLiveInTheDataFolderOnly()
    {
        platform.WriteFile("x/y/z.dat", [1, 2, 3]);
        platform.WriteFile("x/y/z.dat", [4]);
        platform.WriteFile(Path.Combine(AppFacts.DataFolder, "absolute.dat"), [5]);
        Assert.Equal([4], platform.ReadFile("x/../x/y/z.dat"));
        Assert.Equal([5], platform.ReadFile("absolute.dat"));
        Assert.Equal(["z.dat"], Directory.GetFiles(Path.Combine(AppFacts.DataFolder, "x", "y")).Select(Path.GetFileName));
        platform.DeleteFile("x/y/z.dat");
        platform.DeleteFile("x/y/z.dat");
        Assert.Null(platform.ReadFile("x/y/z.dat"));
        Assert.Empty(errors);

        string outside = Path.Combine(folder, "outside.dat");
        File.WriteAllText(outside, "secret");
        foreach (string path in new[] { outside, "../outside.dat", "x/../../outside.dat", "../data-of-another/x.dat" })
        {
            platform.WriteFile(path, [0]);
            Assert.Null(platform.ReadFile(path));
            platform.DeleteFile(path);
        }

        Assert.Equal("secret", File.ReadAllText(outside));
        Assert.Equal(12, errors.Count);
        Assert.StartsWith("WriteFile error: ", errors[0]);
    }

    [Fact]
    public void SettingsKeepTheirKindsAndCanBeDeleted()
    {
        platform.StorageSetInt("int", 7);
        platform.StorageSetFloat("float", 1.5f);
        platform.SetStorageSync("text", "text");
        platform.SetStorageSync("number", 8);
        platform.SetStorageSync("area", new SafeArea { left = 1 });

        Assert.Equal((7, 1.5f, "text", 8), (platform.StorageGetInt("int", 0), platform.StorageGetFloat("float", 0), platform.StorageGetString("text", ""), platform.StorageGetInt("number", 0)));
        Assert.StartsWith("""{"left":1,""", platform.StorageGetString("area", ""));
        Assert.Equal((3, 0), (platform.StorageGetInt("none", 3), new EnginePlatform().StorageGetInt("none")));
        platform.StorageDeleteKey("int");
        Assert.False(platform.StorageHasKey("int"));
    }

    [Fact]
    public void TheSafeAreaIsCountedFromTheTop()
    {
        (System.Numerics.Vector2 size, Rect safe) = (AppFacts.ScreenSize, AppFacts.SafeArea);
        (AppFacts.ScreenSize, AppFacts.SafeArea) = (new(400, 800), new Rect(10, 20, 380, 740));
        SystemInfo info = platform.GetSystemInfo();
        (AppFacts.ScreenSize, AppFacts.SafeArea) = (size, safe);

        var expected = new SafeArea { left = 10, right = 390, top = 40, bottom = 780, width = 380, height = 740 };
        Assert.Equal(expected, info.safeArea);
        Assert.Equal(expected.GetHashCode(), info.safeArea.GetHashCode());
        Assert.Equal((40, "portrait"), (info.statusBarHeight, info.deviceOrientation));
        expected.height = float.NaN;
        Assert.False(expected.Equals(expected));
    }

    private void Note(ConsoleMessage message)
    {
        if (message.Level == ConsoleLevel.Error)
        {
            errors.Add(message.Text);
        }
    }
}
