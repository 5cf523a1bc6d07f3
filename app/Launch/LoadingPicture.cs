using System.Buffers.Binary;
using Engine.Graphics;

/// <summary>
/// The picture that the game leaves for the next start, as raw texels: seven little-endian numbers (magic, version,
/// width, height, format, one byte for a mip chain, data length), then the data.
/// </summary>
internal static class LoadingPicture
{
    private const int RawLoadingImageMagic = 0x50424C44;
    private const int RawLoadingImageVersion = 1;
    private const int HeaderLength = 25;

    /// <summary>None when the file is of another kind or cut short.</summary>
    /// <exception cref="InvalidDataException">The data doesn't fit the sizes and the format that the file names.</exception>
    public static Texture2D? Read(ReadOnlySpan<byte> file)
    {
        if (file.Length < HeaderLength || Int(file, 0) != RawLoadingImageMagic || Int(file, 4) != RawLoadingImageVersion)
        {
            return null;
        }

        int width = Int(file, 8), height = Int(file, 12), length = Int(file, 21);
        if (width < 1 || height < 1 || length < 1 || length > file.Length - HeaderLength)
        {
            return null;
        }

        var format = (TextureFormat)Int(file, 16);
        int texelSize = format switch
        {
            TextureFormat.Rgba32 => 4,
            TextureFormat.RgbaHalf => 8,
            _ => throw new InvalidDataException($"Texture format {Int(file, 16)} is unknown."),
        };

        // The smaller levels of a mip chain follow the picture itself, which is all that the screen needs.
        long texels = (long)width * height;
        return texels <= length / texelSize
            ? new Texture2D(width, height, format, file.Slice(HeaderLength, (int)texels * texelSize))
            : throw new InvalidDataException($"{length} bytes are too few for {width} x {height} texels of {texelSize} bytes.");
    }

    private static int Int(ReadOnlySpan<byte> file, int offset) => BinaryPrimitives.ReadInt32LittleEndian(file[offset..]);
}
