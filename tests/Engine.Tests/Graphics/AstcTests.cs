/*
 * Checks the decoding of ASTC 4x4 blocks that Texture2D.CopyTexels returns as RGBA bytes, against
 * three references: a picture decoded by the encoder's own tool, single blocks with known results,
 * and the OpenGL driver. The driver test shapes random blocks, decodes them both ways and names
 * the first block that differs.
 */
using System.Buffers.Binary;
using Engine.Desktop;
using Engine.Graphics;
using SDL;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine.Tests.Graphics;

public sealed class AstcTests
{
    // Made with "astcenc -cl PICTURE mushroom.astc 4x4 -exhaustive" and "astcenc -dl mushroom.astc mushroom.png".
    [Fact]
    public void APictureWhoseEdgesCutBlocksIsDecodedAsItsEncoderDoes()
    {
        // An .astc file starts with a 16-byte header, which the texture doesn't take.
        const int HeadBytes = 16;
        string path = Path.Combine(AppContext.BaseDirectory, "Graphics/Fixtures/mushroom");
        using var expected = SKBitmap.Decode($"{path}.png", new SKImageInfo(90, 90, SKColorType.Rgba8888, SKAlphaType.Unpremul));

        // 90 is no multiple of 4, so there are 23 x 23 blocks, and the last column and row give
        // only 2 of their 4 texels.
        byte[] ours = new Texture2D(90, 90, TextureFormat.Astc4x4, File.ReadAllBytes($"{path}.astc").AsSpan(HeadBytes)).CopyTexels();

        // The tool rounds by way of floats, where the format cuts off.
        Assert.Equal(expected.Bytes, ours, (a, b) => Math.Abs(a - b) <= 1);
    }

    /// <summary>
    /// The channels are 16-bit little-endian and keep their high byte: 00C8 is 0xC800 and gives C8,
    /// FF32 is 0x32FF and gives 32. The second block has bits 10 and 11 cleared, which makes it
    /// invalid and so magenta.
    /// </summary>
    [Theory]
    [InlineData("FCFDFFFFFFFFFFFF00C80064FF320010", "C8643210")]
    [InlineData("FCF1FFFFFFFFFFFF00C80064FF320010", "FF00FFFF")]
    public void AConstantColourIsNotPremultipliedAndNeedsItsReservedBits(string block, string texel) =>
        Assert.Equal(texel, Convert.ToHexString(new Texture2D(1, 1, TextureFormat.Astc4x4, Convert.FromHexString(block)).CopyTexels()));

    [Fact]
    public void RandomBlocksAreDecodedAsTheDriverDoes()
    {
        const int Side = 1024;
        var random = new Random(1);
        // A block of 16 bytes covers 16 texels, so the data has one byte per texel: 65,536 blocks
        // here.
        byte[] blocks = new byte[Side * Side];
        random.NextBytes(blocks);
        for (int i = 0; i < blocks.Length; i += 16)
        {
            // Few random heads are valid, so most get a grid that fits, or become constant colours.
            ulong head = BinaryPrimitives.ReadUInt64LittleEndian(blocks.AsSpan(i));
            // The last two shaped cases end in the nine bits 0x1FC, which mark a constant colour.
            // Case 12 keeps its random extent, case 13 sets the extent to all ones; both leave bit
            // 9 random.
            head = random.Next(16) switch
            {
                < 6 => head & ~0x18CUL,
                < 12 => head | 0x10C,
                12 => (head & ~0x1FFUL) | 0xDFC,
                13 => (head & 0x200) | ~0x203UL,
                _ => head,
            };

            // The driver doesn't look at the reserved bits of a constant colour.
            BinaryPrimitives.WriteUInt64LittleEndian(blocks.AsSpan(i), (head & 0x1FF) == 0x1FC ? head | 0xC00 : head);
        }

        byte[] ours = new Texture2D(Side, Side, TextureFormat.Astc4x4, blocks).CopyTexels();
        byte[] drivers = DecodeWithDriver(blocks, Side);

        // Magenta is the error colour. Without this range the comparison could pass on blocks that
        // are nearly all invalid, and so prove little.
        Assert.InRange(ours.Chunk(4).Count(texel => texel is not [255, 0, 255, 255]), 10_000 * 16, 50_000 * 16);
        for (int i = 0; i < ours.Length; i++)
        {
            if (ours[i] != drivers[i])
            {
                // Turns a byte index into a block index: 16,400 is texel (4, 4), so block row 1 of
                // 256 blocks plus column 1, which is 257.
                int block = (i / 16 / Side * Side / 4) + (i / 16 % (Side / 4));
                Assert.Fail($"Block {Convert.ToHexString(blocks, block * 16, 16)} gives {ours[i]}, not {drivers[i]}.");
            }
        }
    }

    /// <summary>
    /// The window comes first because it brings the OpenGL context that the calls below need.
    /// </summary>
    private static byte[] DecodeWithDriver(ReadOnlySpan<byte> blocks, uint side)
    {
        using DesktopWindow window = VirtualScreen.OpenWindow(16, 16);
        using var gl = GL.GetApi(name => SDL3.SDL_GL_GetProcAddress(name));
        byte[] texels = new byte[side * side * 4];
        gl.BindTexture(TextureTarget.Texture2D, gl.GenTexture());
        gl.CompressedTexImage2D(TextureTarget.Texture2D, 0, InternalFormat.CompressedRgbaAstc4x4, side, side, 0, side * side, blocks);
        gl.GetTexImage(TextureTarget.Texture2D, 0, PixelFormat.Rgba, PixelType.UnsignedByte, texels.AsSpan());
        // A driver that refuses the format fails here, instead of handing back texels it never
        // wrote.
        Assert.Equal(GLEnum.NoError, gl.GetError());
        return texels;
    }
}
