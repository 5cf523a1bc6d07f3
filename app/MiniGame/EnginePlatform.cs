using System.Globalization;
using System.Runtime.InteropServices;
using System.Text.Json;
using Engine;
using Engine.Input;

namespace MinigameApiAdapter;

/// <summary>The app by itself: the engine and the device serve everything, and what only a host needs does nothing.</summary>
public class EnginePlatform : IPlatformInterfaces
{
    /// <summary>Set it to try how a screen looks beside a host's button.</summary>
    public static Rect simulateMenuButtonRect;

    private static readonly JsonSerializerOptions s_Json = new() { IncludeFields = true };

    public int ScreenWidth => (int)AppFacts.ScreenSize.X;

    public int ScreenHeight => (int)AppFacts.ScreenSize.Y;

    public Rect SafeArea => AppFacts.SafeArea;

    public Rect MenuButtonRect => simulateMenuButtonRect;

    public void InitApis(Action<bool>? callback)
    {
        EngineConsole.Info("[MAA] InitApis start.");
        EngineConsole.Info("[MAA] InitApis finish. code=0");
        callback?.Invoke(true);
    }

    public void ResetWindowSize()
    {
    }

    public void SetDevicePixelRatio(float ratio)
    {
    }

    public void PreloadConcurrent(int count)
    {
    }

    /// <summary>Stores texts and numbers as their own setters do, anything else as JSON text.</summary>
    public void SetStorageSync<T>(string path, T data) => Preferences.SetText(path, data switch
    {
        string text => text,
        int or float => ((IFormattable)data).ToString(null, CultureInfo.InvariantCulture),
        _ => JsonSerializer.Serialize(data, s_Json),
    });

    public string StorageGetString(string path, string defualt) => Preferences.GetText(path, defualt);

    public void StorageSetString(string path, string data) => Preferences.SetText(path, data);

    public void StorageSetInt(string path, int data) => Preferences.SetInt(path, data);

    public int StorageGetInt(string path) => Preferences.GetInt(path);

    public int StorageGetInt(string path, int defualt) => Preferences.GetInt(path, defualt);

    public void StorageSetFloat(string path, float data) => Preferences.SetFloat(path, data);

    public float StorageGetFloat(string path, float defualt) => Preferences.GetFloat(path, defualt);

    public bool StorageHasKey(string key) => Preferences.HasKey(key);

    public void StorageDeleteKey(string key) => Preferences.Delete(key);

    /// <summary>Nothing is left to do: each setting is on the disk as soon as it is set.</summary>
    public void StorageSave()
    {
    }

    public void WriteFile(string path, byte[] data) => OnFile("WriteFile", path, file =>
    {
        ArgumentNullException.ThrowIfNull(data);
        WholeFile.Write(file, data);
        return data;
    });

    public byte[]? ReadFile(string path) => OnFile("ReadFile", path, file => File.Exists(file) ? File.ReadAllBytes(file) : null);

    public void DeleteFile(string path) => OnFile("DeleteFile", path, file =>
    {
        if (File.Exists(file))
        {
            File.Delete(file);
        }

        return null;
    });

    public void ReportGameStart()
    {
    }

    public void SetClipbordData(string data) => Clipboard.Text = data;

    public SystemInfo GetSystemInfo()
    {
        Rect safe = SafeArea;
        return new SystemInfo
        {
            brand = "",
            model = RuntimeInformation.OSArchitecture.ToString(),
            pixelRatio = 1,
            screenWidth = ScreenWidth,
            screenHeight = ScreenHeight,
            windowWidth = ScreenWidth,
            windowHeight = ScreenHeight,
            statusBarHeight = ScreenHeight - safe.YMax,
            language = CultureInfo.CurrentUICulture.Name.Replace('-', '_'),
            version = GameConfig.Instance?.AppVersion,
            system = RuntimeInformation.OSDescription,
            platform = OperatingSystem.IsWindows() ? "windows" : OperatingSystem.IsMacOS() ? "mac" : "linux",
            SDKVersion = "",
            safeArea = new SafeArea
            {
                left = safe.X,
                right = safe.XMax,
                top = ScreenHeight - safe.YMax,
                bottom = ScreenHeight - safe.Y,
                width = safe.Width,
                height = safe.Height,
            },
            deviceOrientation = ScreenWidth > ScreenHeight ? "landscape" : "portrait",
        };
    }

    public void LogDebug(string msg, bool realtime = true) => EngineConsole.Info(msg);

    public void LogInfo(string msg, bool realtime = true) => EngineConsole.Info(msg);

    public void LogWarn(string msg, bool realtime = true) => EngineConsole.Warning(msg);

    public void LogError(string msg, bool realtime = true) => EngineConsole.Error(msg);

    private static byte[]? OnFile(string operation, string path, Func<string, byte[]?> work)
    {
        try
        {
            return work(Resolve(path));
        }
        catch (Exception e)
        {
            EngineConsole.Error($"{operation} error: {e.Message}");
            return null;
        }
    }

    // The game's files, and nobody else's.
    private static string Resolve(string path)
    {
        string root = AppFacts.DataFolder;
        string file = Path.GetFullPath(path, root);
        string relative = Path.GetRelativePath(root, file);
        return Path.IsPathRooted(relative) || relative.Split(Path.DirectorySeparatorChar)[0] == ".."
            ? throw new UnauthorizedAccessException($"\"{path}\" is outside the app's data folder.")
            : file;
    }
}
