using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Engine.Graphics.Astc;

/// <summary>Decodes ASTC blocks of 4 x 4 texels with low dynamic range: most desktop cards can't.</summary>
internal static class AstcDecoder
{
    public const int BlockSide = 4;
    public const int BlockBytes = 16;

    /// <summary>What the format prescribes for an invalid block, and for high dynamic range.</summary>
    public static Color32 ErrorColor => new(255, 0, 255);

    public static long BlocksAlong(int texels) => ((long)texels + BlockSide - 1) / BlockSide;

    /// <summary>Four bytes a texel, with the rows in the order of the blocks. What blocks hold beyond the edges is dropped.</summary>
    public static byte[] Decode(ReadOnlySpan<byte> blocks, int width, int height)
    {
        byte[] bytes = new byte[checked(width * height * 4)];
        Span<Color32> texels = MemoryMarshal.Cast<byte, Color32>(bytes.AsSpan());
        Span<Color32> block = stackalloc Color32[BlockSide * BlockSide];
        for (int y = 0; y < height; y += BlockSide)
        {
            for (int x = 0; x < width; x += BlockSide)
            {
                DecodeBlock(BinaryPrimitives.ReadUInt128LittleEndian(blocks), block);
                blocks = blocks[BlockBytes..];
                for (int row = 0; row < Math.Min(BlockSide, height - y); row++)
                {
                    block.Slice(row * BlockSide, Math.Min(BlockSide, width - x)).CopyTo(texels[(((y + row) * width) + x)..]);
                }
            }
        }

        return bytes;
    }

    private static void DecodeBlock(UInt128 block, Span<Color32> texels)
    {
        if (block.Field(0, 9) == 0x1FC)
        {
            texels.Fill(ConstantColor(block));
        }
        else if (BlockLayout.Read(block) is { } layout)
        {
            Interpolate(block, layout, texels);
        }
        else
        {
            texels.Fill(ErrorColor);
        }
    }

    private static Color32 ConstantColor(UInt128 block)
    {
        // The extent of a constant-colour block is only a hint, but an impossible one makes the block invalid.
        bool hasNoArea = block.Field(12, 26) == 0x3FFFFFF && block.Field(38, 26) == 0x3FFFFFF;
        bool hasArea = block.Field(12, 13) < block.Field(25, 13) && block.Field(38, 13) < block.Field(51, 13);

        // One bit that is set for high dynamic range, and two reserved ones that must be set.
        return block.Field(9, 3) == 0b110 && (hasNoArea || hasArea)
            ? new Color32((byte)(block >> 72), (byte)(block >> 88), (byte)(block >> 104), (byte)(block >> 120))
            : ErrorColor;
    }

    private static void Interpolate(UInt128 block, in BlockLayout layout, Span<Color32> texels)
    {
        Span<int> values = stackalloc int[layout.ColorCount];
        layout.ColorRange.Read(block >> layout.ColorStart, values);
        foreach (ref int value in values)
        {
            value = layout.ColorRange.ToColor(value);
        }

        Span<Endpoints> endpoints = stackalloc Endpoints[layout.Partitions];
        for (int i = 0; i < endpoints.Length; i++)
        {
            int count = Endpoints.ValueCountOf(layout.ModeOf(i));
            endpoints[i] = Endpoints.Decode(layout.ModeOf(i), values[..count]);
            values = values[count..];
        }

        // Weights are written from the block's last bit downwards.
        Span<int> weights = stackalloc int[layout.GridWidth * layout.GridHeight * layout.Planes];
        layout.WeightRange.Read(block.Reversed(), weights);
        foreach (ref int weight in weights)
        {
            weight = layout.WeightRange.ToWeight(weight);
        }

        Span<byte> channels = MemoryMarshal.AsBytes(texels);
        for (int i = 0; i < texels.Length; i++)
        {
            (int y, int x) = Math.DivRem(i, BlockSide);
            (Color32 low, Color32 high) = endpoints[PartitionPattern.At(x, y, layout.Partitions, layout.PatternSeed)];
            ReadOnlySpan<byte> from = [low.R, low.G, low.B, low.A];
            ReadOnlySpan<byte> to = [high.R, high.G, high.B, high.A];
            int first = WeightAt(x, y, layout, weights);
            for (int channel = 0; channel < 4; channel++)
            {
                int weight = channel == layout.SecondPlaneChannel ? WeightAt(x, y, layout, weights[1..]) : first;

                // The format mixes with 16 bits, of which the upper 8 count.
                channels[(i * 4) + channel] = (byte)(((257 * ((from[channel] * (64 - weight)) + (to[channel] * weight))) + 32) >> 14);
            }
        }
    }

    /// <summary>The grid of weights may be coarser than the texels: it is stretched over them, in sixteenths.</summary>
    private static int WeightAt(int x, int y, in BlockLayout layout, ReadOnlySpan<int> weights)
    {
        const int Step = (1024 + (BlockSide / 2)) / (BlockSide - 1);
        (int column, int across) = Math.DivRem(((Step * x * (layout.GridWidth - 1)) + 32) >> 6, 16);
        (int row, int up) = Math.DivRem(((Step * y * (layout.GridHeight - 1)) + 32) >> 6, 16);
        int here = ((row * layout.GridWidth) + column) * layout.Planes;
        int right = across == 0 ? 0 : layout.Planes;
        int above = up == 0 ? 0 : layout.GridWidth * layout.Planes;
        int both = ((across * up) + 8) >> 4;
        return ((weights[here] * (16 - across - up + both)) + (weights[here + right] * (across - both))
            + (weights[here + above] * (up - both)) + (weights[here + above + right] * both) + 8) >> 4;
    }
}
