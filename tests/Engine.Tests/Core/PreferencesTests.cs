/*
 * Writes preferences and the device id to a temporary data folder and reads them back as a
 * restarted app would. Restart sets the same folder again, on which the tests rely to make the
 * values come from disk.
 */
using System.Globalization;
using System.Text.Json;

namespace Engine.Tests.Core;

public sealed class PreferencesTests : IDisposable
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("preferences").FullName;

    public PreferencesTests() => AppFacts.DataFolder = m_Folder;

    private string FilePath => Path.Combine(m_Folder, "preferences.json");

    public void Dispose() => Directory.Delete(m_Folder, recursive: true);

    [Fact]
    public void ValuesOutliveTheAppInAnyCulture()
    {
        CultureInfo culture = CultureInfo.CurrentCulture;
        // German writes a decimal comma, so 0.1 would come back wrong if it were stored in the
        // current culture. The file is written under this culture and read under the former one.
        CultureInfo.CurrentCulture = new CultureInfo("de-DE");
        Preferences.SetText("text", "中文\n\"");
        Preferences.SetInt("int", -5);
        Preferences.SetFloat("float", 0.1f);
        Preferences.SetInt("gone", 1);
        Preferences.Delete("gone");
        Restart();
        CultureInfo.CurrentCulture = culture;
        // GetInt falls back to the given 7, because the stored text is no number.
        Assert.Equal(("中文\n\"", -5, 0.1f, 7, false),
            (Preferences.GetText("text"), Preferences.GetInt("int"), Preferences.GetFloat("float"),
                Preferences.GetInt("text", 7), Preferences.HasKey("gone")));
    }

    [Theory]
    [InlineData("{ \"a\": ")]
    [InlineData("{ \"a\": null }")]
    [InlineData("null")]
    [InlineData("")]
    public void ADamagedFileIsKeptAsideAndSaidOnce(string content)
    {
        File.WriteAllText(FilePath, content);
        Restart();
        int errors = 0;
        void Listen(ConsoleMessage message)
        {
            // A listener may read the settings itself.
            errors++;
            Preferences.GetText("a");
        }

        EngineConsole.Written += Listen;
        Assert.Equal("", Preferences.GetText("a"));
        Preferences.SetText("b", "c");
        EngineConsole.Written -= Listen;
        // The listener reads the settings while the error is being reported, and that must not
        // report it again. The old content is still whole after SetText has written a new file.
        Assert.Equal((1, content), (errors, File.ReadAllText(FilePath + ".damaged")));
    }

    [Fact]
    public void WhatAnotherProcessHasChangedStays()
    {
        Preferences.SetText("own", "1");
        // Changes the file after this process has used it. The next SetText must add to what is on
        // disk, not write back its own older values, or "other" would be lost.
        File.WriteAllText(FilePath, JsonSerializer.Serialize(new Dictionary<string, string> { ["own"] = "1", ["other"] = "2" }));
        Preferences.SetText("new", "3");
        Restart();
        Assert.Equal(("1", "2", "3"), (Preferences.GetText("own"), Preferences.GetText("other"), Preferences.GetText("new")));
    }

    [Fact]
    public void AChangeWaitsForThatOfAnotherProcess()
    {
        // To the system it is all one whether this process has the turn or another one.
        using Mutex turn = Preferences.WaitForTurn();
        // A mutex belongs to a thread and its owner may enter it again, so the change has to come
        // from another thread to be held up.
        var change = new Thread(() => Preferences.SetText("a", "b"));
        change.Start();
        // Waits until the thread is blocked; without this the file could be missing just because
        // the thread hadn't got that far.
        SpinWait.SpinUntil(() => change.ThreadState.HasFlag(ThreadState.WaitSleepJoin));
        Assert.False(File.Exists(FilePath));
        turn.ReleaseMutex();
        change.Join();
        Assert.True(File.Exists(FilePath));
    }

    [Theory, InlineData(""), InlineData("damaged")]
    public void TheDeviceKeepsItsIdAndGetsOneForADamagedFile(string content)
    {
        File.WriteAllText(Path.Combine(m_Folder, "device-id"), content);
        Restart();
        string id = AppFacts.DeviceId;
        Restart();
        // An unusable id is replaced by one of 32 characters, which must be stored, as it is the
        // same after another restart.
        Assert.Equal((32, id), (id.Length, AppFacts.DeviceId));
    }

    private void Restart() => AppFacts.DataFolder = m_Folder;
}
