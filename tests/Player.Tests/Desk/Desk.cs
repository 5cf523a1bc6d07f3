using SkiaSharp;

namespace Player.Tests;

/// <summary>Where a person sits: a screen, a mouse and keys, a folder for the apps' data, and terminals.</summary>
internal sealed class Desk : IDisposable
{
    private const int Width = 540, Height = 960;

    // Around the window, the desktop keeps some room.
    private const int Left = 50, Top = 60;

    private readonly FramebufferScreen m_Screen;

    public Desk()
    {
        m_Screen = new FramebufferScreen(Folder, Width + (2 * Left), Height + (2 * Top));
        Environment["DISPLAY"] = m_Screen.Display;
        Environment["SDL_VIDEO_DRIVER"] = "x11";
        Environment["XDG_DATA_HOME"] = DataFolder;
    }

    public static string Repository { get; } = Path.GetFullPath("../../../..", AppContext.BaseDirectory);

    public string Folder { get; } = Directory.CreateTempSubdirectory("desk").FullName;

    public string DataFolder => Path.Combine(Folder, "data");

    public Dictionary<string, string> Environment { get; } = [];

    /// <summary>How many pixels of these rows have about this colour.</summary>
    public static int Count(SKBitmap picture, int fromRow, int toRow, string color)
    {
        var wanted = SKColor.Parse(color);
        return picture.Pixels[(fromRow * picture.Width)..(toRow * picture.Width)].Count(c => IsNear(c, wanted));
    }

    public Terminal Run(string commands, string? folder = null) => new(commands, folder ?? Repository, Environment);

    /// <summary>What the window shows.</summary>
    public SKBitmap Look()
    {
        using SKBitmap screen = m_Screen.Capture();
        using var window = new SKBitmap();
        screen.ExtractSubset(window, SKRectI.Create(Left, Top, Width, Height));
        return window.Copy();
    }

    /// <summary>
    /// Waits until the window shows these colours, and leaves its picture in <c>artifacts/seen/</c> for people to look at.
    /// </summary>
    public async Task See(Terminal game, string what, params Spot[] spots)
    {
        try
        {
            await game.Until($"the picture \"{what}\"", () =>
            {
                using SKBitmap now = Look();
                return spots.All(s => IsNear(now.GetPixel(s.X, s.Y), SKColor.Parse(s.Color)) == s.IsThere);
            });
        }
        finally
        {
            using SKBitmap picture = Look();
            using FileStream file = File.Create($"{Directory.CreateDirectory($"{Repository}/artifacts/seen").FullName}/{what}.png");
            picture.Encode(file, SKEncodedImageFormat.Png, 100);
        }
    }

    public Task Click(int x, int y) => Xdo($"mousemove {Left + x} {Top + y} click 1");

    public Task Press(string keys) => Xdo($"search --onlyvisible --name . windowfocus --sync key --window 0 {keys}");

    public void Dispose()
    {
        m_Screen.Dispose();
        Directory.Delete(Folder, recursive: true);
    }

    private static bool IsNear(SKColor a, SKColor b) =>
        Math.Abs(a.Red - b.Red) + Math.Abs(a.Green - b.Green) + Math.Abs(a.Blue - b.Blue) < 24;

    private async Task Xdo(string commands)
    {
        using Terminal tool = Run($"xdotool {commands}");
        await tool.Succeeds();
    }
}
