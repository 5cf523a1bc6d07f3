/*
 * Checks the platform interface that minigame code calls: files, stored settings and screen facts.
 * Each test gets a new temporary folder, and a "data" folder inside it becomes the static
 * AppFacts.DataFolder. Errors written to the console are collected through a static event from the
 * constructor until Dispose, so tests can count refusals that raise no exception.
 */
using Engine;
using MinigameApiAdapter;

namespace App.Tests.MiniGame;

public sealed class EnginePlatformTests : IDisposable
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("platform").FullName;
    private readonly List<string> m_Errors = [];
    private readonly IPlatformInterfaces m_Platform = PlatformInterfaces.Current;

    public EnginePlatformTests()
    {
        // The data folder lies one level down, so "../outside.dat" still names a place inside the
        // temporary folder, which Dispose deletes.
        AppFacts.DataFolder = Path.Combine(m_Folder, "data");
        EngineConsole.Written += Note;
    }

    public void Dispose()
    {
        // The event is static: without this, the instance would stay alive and go on noting the
        // messages of later tests.
        EngineConsole.Written -= Note;
        Directory.Delete(m_Folder, recursive: true);
    }

    [Fact]
    public void FilesLiveInTheDataFolderOnly()
    {
        m_Platform.WriteFile("x/y/z.dat", [1, 2, 3]);
        m_Platform.WriteFile("x/y/z.dat", [4]);
        m_Platform.WriteFile(Path.Combine(AppFacts.DataFolder, "absolute.dat"), [5]);
        // The path leaves x and comes back, which is allowed as it ends inside the folder. The
        // result [4] also shows that the second write replaced the file, since writing over its
        // start would give [4, 2, 3].
        Assert.Equal([4], m_Platform.ReadFile("x/../x/y/z.dat"));
        Assert.Equal([5], m_Platform.ReadFile("absolute.dat"));
        // Nothing but the file itself may remain, so a write must leave no helper file beside it.
        Assert.Equal(["z.dat"], Directory.GetFiles(Path.Combine(AppFacts.DataFolder, "x", "y")).Select(Path.GetFileName));
        m_Platform.DeleteFile("x/y/z.dat");
        // Deleting a file that is already gone must pass without an error, which the empty list
        // below confirms.
        m_Platform.DeleteFile("x/y/z.dat");
        Assert.Null(m_Platform.ReadFile("x/y/z.dat"));
        Assert.Empty(m_Errors);

        string outside = Path.Combine(m_Folder, "outside.dat");
        File.WriteAllText(outside, "secret");
        // The paths are an absolute one, a step up, a climb after a descent, and a neighbour whose
        // name begins with "data". A plain comparison of path prefixes would take that last one
        // for the data folder.
        foreach (string path in new[] { outside, "../outside.dat", "x/../../outside.dat", "../data-of-another/x.dat" })
        {
            m_Platform.WriteFile(path, [0]);
            Assert.Null(m_Platform.ReadFile(path));
            m_Platform.DeleteFile(path);
        }

        Assert.Equal("secret", File.ReadAllText(outside));
        // Four paths with a write, a read and a delete each give 4 × 3 = 12 errors, one for each
        // refused operation.
        Assert.Equal(12, m_Errors.Count);
        Assert.StartsWith("WriteFile error: ", m_Errors[0]);
    }

    [Fact]
    public void SettingsKeepTheirKindsAndCanBeDeleted()
    {
        m_Platform.StorageSetInt("int", 7);
        m_Platform.StorageSetFloat("float", 1.5f);
        m_Platform.SetStorageSync("text", "text");
        m_Platform.SetStorageSync("number", 8);
        m_Platform.SetStorageSync("area", new SafeArea { left = 1 });

        Assert.Equal(7, m_Platform.StorageGetInt("int", 0));
        Assert.Equal(1.5f, m_Platform.StorageGetFloat("float", 0));
        Assert.Equal("text", m_Platform.StorageGetString("text", ""));
        Assert.Equal(8, m_Platform.StorageGetInt("number", 0));
        Assert.StartsWith("""{"left":1,""", m_Platform.StorageGetString("area", ""));
        // A missing key gives the caller's default, here 3, or 0 when the call names none.
        Assert.Equal((3, 0), (m_Platform.StorageGetInt("none", 3), new EnginePlatform().StorageGetInt("none")));
        m_Platform.StorageDeleteKey("int");
        Assert.False(m_Platform.StorageHasKey("int"));
    }

    [Fact]
    public void TheSafeAreaIsCountedFromTheTop()
    {
        (System.Numerics.Vector2 size, Rect safe) = (AppFacts.ScreenSize, AppFacts.SafeArea);
        (AppFacts.ScreenSize, AppFacts.SafeArea) = (new(400, 800), new Rect(10, 20, 380, 740));
        // The screen facts are static, so they are put back right after this read and before the
        // asserts, where a failure would otherwise leave them changed for other tests.
        SystemInfo info = m_Platform.GetSystemInfo();
        (AppFacts.ScreenSize, AppFacts.SafeArea) = (size, safe);

        // The rectangle given counts from the bottom: it reaches from 20 to 20 + 740 = 760 on a
        // screen 800 high. From the top that is 800 - 760 = 40 to 800 - 20 = 780, and the right
        // edge is 10 + 380 = 390.
        var expected = new SafeArea { left = 10, right = 390, top = 40, bottom = 780, width = 380, height = 740 };
        Assert.Equal(expected, info.safeArea);
        Assert.Equal(expected.GetHashCode(), info.safeArea.GetHashCode());
        Assert.Equal((40, "portrait"), (info.statusBarHeight, info.deviceOrientation));
        expected.height = float.NaN;
        // Equals must compare the numbers as == does, where NaN differs even from itself;
        // float.Equals would call the two equal.
        Assert.False(expected.Equals(expected));
    }

    private void Note(ConsoleMessage message)
    {
        if (message.Level == ConsoleLevel.Error)
        {
            m_Errors.Add(message.Text);
        }
    }
}
