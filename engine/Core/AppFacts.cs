using System.Numerics;
using System.Text;

namespace Engine;

/// <summary>What the app may know of itself and of the device. The player fills it in.</summary>
public static class AppFacts
{
    private static string? s_DataFolder;
    private static string? s_DeviceId;

    /// <summary>What the packaged game is called.</summary>
    public static string Title { get; set; } = "";

    /// <summary>Where the app keeps its files between runs; made when first asked for.</summary>
    public static string DataFolder
    {
        get => s_DataFolder ??= Directory.CreateDirectory(DataFolderOf(AppDomain.CurrentDomain.FriendlyName)).FullName;
        set
        {
            s_DataFolder = Directory.CreateDirectory(value).FullName;
            s_DeviceId = null;
            Preferences.Reload();
        }
    }

    /// <summary>In pixels.</summary>
    public static Vector2 ScreenSize { get; set; } = new(540, 960);

    /// <summary>The part of the screen that nothing of the device covers, in pixels from the lower left.</summary>
    public static Rect SafeArea { get; set; } = new(0, 0, 540, 960);

    /// <summary>False only while an editor edits the scene.</summary>
    public static bool IsPlaying { get; set; } = true;

    /// <summary>A random id, kept with the app's data: it tells installations apart, not people.</summary>
    public static string DeviceId
    {
        get
        {
            if (s_DeviceId == null)
            {
                string file = Path.Combine(DataFolder, "device-id");
                string id = File.Exists(file) ? File.ReadAllText(file).Trim() : "";
                if (!Guid.TryParseExact(id, "N", out _))
                {
                    id = Guid.NewGuid().ToString("N");
                    try
                    {
                        WholeFile.Write(file, Encoding.UTF8.GetBytes(id));
                    }
                    catch (Exception e) when (e is IOException or UnauthorizedAccessException)
                    {
                        EngineConsole.Warning($"The device's id can't be kept and holds only for this run: {e.Message}");
                    }
                }

                s_DeviceId = id;
            }

            return s_DeviceId;
        }
    }

    /// <summary>Where the system wants the files of an app of this name.</summary>
    public static string DataFolderOf(string name) =>
        Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create),
            name);
}
