using System.Buffers.Binary;
using System.Diagnostics;
using Engine.Tests.Graphics;
using SkiaSharp;

namespace Player.Tests;

/// <summary>An X server whose picture is a file, so that no tool is needed to look at it.</summary>
internal sealed class FramebufferScreen : IDisposable
{
    private const int WidthField = 4, HeightField = 5, BytesPerLineField = 12, ColorsField = 19, ColorSize = 12;

    private readonly Process m_Server;
    private readonly string m_File;

    public FramebufferScreen(string folder, int width, int height)
    {
        m_File = Path.Combine(folder, "Xvfb_screen0");
        m_Server = VirtualScreen.StartServer(out string display, width, height, "-fbdir", folder);
        Display = display;
    }

    public string Display { get; }

    /// <summary>Reads the file's header of big-endian numbers, passes over its colour table, and takes the pixels.</summary>
    public SKBitmap Capture()
    {
        byte[] file = new byte[new FileInfo(m_File).Length];
        using (var stream = new FileStream(m_File, FileMode.Open, FileAccess.Read, FileShare.ReadWrite))
        {
            stream.ReadExactly(file);
        }

        int Field(int index) => BinaryPrimitives.ReadInt32BigEndian(file.AsSpan(index * 4));
        int pixels = Field(0) + (Field(ColorsField) * ColorSize);
        var picture = new SKBitmap(new SKImageInfo(Field(WidthField), Field(HeightField), SKColorType.Bgra8888, SKAlphaType.Opaque));
        System.Runtime.InteropServices.Marshal.Copy(file, pixels, picture.GetPixels(), Field(BytesPerLineField) * picture.Height);
        return picture;
    }

    public void Dispose()
    {
        m_Server.Kill();
        m_Server.WaitForExit();
        m_Server.Dispose();
    }
}
