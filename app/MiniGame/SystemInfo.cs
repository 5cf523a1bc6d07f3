namespace MinigameApiAdapter;

/// <summary>What a mini-game's host tells of the device. Sizes are in points: pixels divided by the pixel ratio.</summary>
[Serializable]
public class SystemInfo
{
    public string? brand;
    public string? model;
    public float pixelRatio;
    public float screenWidth;
    public float screenHeight;
    public float windowWidth;
    public float windowHeight;
    public float statusBarHeight;
    public string? language;
    public string? version;
    public string? system;
    public string? platform;
    public string? SDKVersion;
    public SafeArea safeArea;
    public string? deviceOrientation;
}
