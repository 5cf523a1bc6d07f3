using Engine;

namespace MinigameApiAdapter;

/// <summary>What differs between an app of its own and a mini-game inside a host app.</summary>
public interface IPlatformInterfaces
{
    /// <summary>In pixels.</summary>
    int ScreenWidth { get; }

    int ScreenHeight { get; }

    void InitApis(Action<bool>? callback);

    void ResetWindowSize();

    void SetDevicePixelRatio(float ratio);

    void PreloadConcurrent(int count);

    void SetStorageSync<T>(string path, T data);

    string StorageGetString(string path, string defualt);

    void StorageSetString(string path, string data);

    void StorageSetInt(string path, int data);

    int StorageGetInt(string path, int defualt);

    void StorageSetFloat(string path, float data);

    float StorageGetFloat(string path, float defualt);

    bool StorageHasKey(string key);

    void StorageDeleteKey(string key);

    void StorageSave();

    /// <summary>Replaces the whole file; paths go from the app's data folder on.</summary>
    void WriteFile(string path, byte[] data);

    /// <summary>None when there is no such file.</summary>
    byte[]? ReadFile(string path);

    void DeleteFile(string path);

    void ReportGameStart();

    void SetClipbordData(string data);

    /// <summary>In pixels from the lower left.</summary>
    Rect SafeArea { get; }

    /// <summary>Where the host draws its own button.</summary>
    Rect MenuButtonRect { get; }

    SystemInfo GetSystemInfo();

    void LogDebug(string msg, bool realtime = true);

    void LogInfo(string msg, bool realtime = true);

    void LogWarn(string msg, bool realtime = true);

    void LogError(string msg, bool realtime = true);
}
