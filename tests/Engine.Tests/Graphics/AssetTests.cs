/*
 * Checks that textures, sprites and shaders refuse bad input when they are made, with an exception
 * that tells the caller what is wrong.
 */
using Engine.Graphics;

namespace Engine.Tests.Graphics;

public sealed class AssetTests
{
    private const string Pixel = "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==";

    [Fact]
    public void DamagedPicturesAreRefused()
    {
        byte[] picture = Convert.FromBase64String(Pixel);
        Assert.Equal((1, 1), (Texture2D.FromPicture(picture).Width, Texture2D.FromPicture(picture).Height));
        // Only the first 45 bytes are kept; the name given by the caller must appear quoted in the
        // message.
        Assert.Contains("'cut'", Assert.Throws<InvalidDataException>(() => Texture2D.FromPicture(picture.AsSpan(0, 45), "cut")).Message);
        Assert.Throws<InvalidDataException>(() => Texture2D.FromPicture("no picture"u8));
        Assert.Throws<InvalidDataException>(() => Texture2D.FromPicture([]));
        // Four texels of four 16-bit halves take 32 bytes, so 31 is one too few.
        Assert.Throws<ArgumentException>(() => new Texture2D(2, 2, TextureFormat.RgbaHalf, new byte[31]));
        // The sprite's area is two texels wide, but the picture only one.
        Assert.Throws<ArgumentException>(() => new Sprite(Texture2D.FromPicture(picture), new Rect(0, 0, 2, 1)));
    }

    [Theory]
    [InlineData("void main() { }", "Shader 'test' has no pass.")]
    [InlineData("#pragma pass A\n#pragma pass B blend=dark", "Shader 'test', line 2: '#pragma pass B blend=dark' isn't understood.")]
    [InlineData("#pragma queue late", "Shader 'test', line 1: '#pragma queue late' isn't understood.")]
    public void WrongShaderHeadsNameTheLine(string text, string message) =>
        Assert.Equal(message, Assert.Throws<FormatException>(() => Shader.FromGlsl("test", text)).Message);
}
