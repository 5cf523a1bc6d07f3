using Engine.Assets;
using Engine.Graphics;
using MinigameApiAdapter;

namespace GameLogic;

/// <summary>Leaves a picture for the launch screen of the next start.</summary>
public static class CoverPicture
{
    private const int Magic = 0x50424C44;
    private const int Version = 1;

    public static async Task Leave(string key)
    {
        AssetOperation<Texture2D> load = AssetCatalogs.Load<Texture2D>(key);
        await load;
        if (load.Result is { } picture)
        {
            // Copied on the main thread: the texture is destroyed when the game ends, even while a worker is reading it.
            byte[] texels = picture.CopyTexels();
            load.Release();
            byte[] file = await Task.Run(() => Write(picture, texels));
            PlatformInterfaces.Current.WriteFile($"Cover/{picture.Name}_Loading.bytes", file);
        }
    }

    private static byte[] Write(Texture2D picture, byte[] texels)
    {
        using var content = new MemoryStream();
        using var writer = new BinaryWriter(content);
        writer.Write(Magic);
        writer.Write(Version);
        writer.Write(picture.Width);
        writer.Write(picture.Height);
        writer.Write((int)picture.Format);
        writer.Write(false);
        writer.Write(texels.Length);
        writer.Write(texels);
        return content.ToArray();
    }
}
