namespace Engine.Graphics.Astc;

/// <summary>What a block's head says of the rest: how many weights and colour values there are, and how they are written.</summary>
internal struct BlockLayout
{
    public int GridWidth;
    public int GridHeight;
    public int Planes;
    public ValueRange WeightRange;
    public int Partitions;
    public int PatternSeed;
    public int ColorStart;
    public int ColorCount;
    public ValueRange ColorRange;

    /// <summary>The channel that has weights of its own, or -1.</summary>
    public int SecondPlaneChannel;

    private int m_Modes;

    /// <summary>None for an invalid block.</summary>
    public static BlockLayout? Read(UInt128 block)
    {
        var layout = new BlockLayout { Planes = block.Field(10, 1) + 1, Partitions = block.Field(11, 2) + 1 };

        // All other forms of the head name grids that are larger than the block.
        layout.GridWidth = (block.Field(2, 2), block.Field(7, 2)) switch
        {
            (0, 0) => 4,
            (3, 2) => 2,
            (3, 3) => 3,
            _ => 0,
        };
        layout.GridHeight = block.Field(5, 2) + 2;
        if (block.Field(0, 2) == 0 || layout is { GridWidth: 0 } or { GridHeight: > AstcDecoder.BlockSide } or { Planes: 2, Partitions: 4 })
        {
            return null;
        }

        layout.WeightRange = ValueRange.All[(block.Field(0, 2) * 2) + block.Field(4, 1) - 2 + (block.Field(9, 1) * 6)];
        int weightBits = layout.WeightRange.BitsFor(layout.GridWidth * layout.GridHeight * layout.Planes);
        if (weightBits is < 24 or > 96)
        {
            return null;
        }

        // What has no room in the head stands right below the weights.
        int end = 128 - weightBits;
        layout.ReadModes(block, ref end);
        layout.SecondPlaneChannel = layout.Planes == 2 ? block.Field(end -= 2, 2) : -1;
        return layout.ColorCount <= 18 && layout.ChooseColorRange(end - layout.ColorStart) ? layout : null;
    }

    /// <summary>How a partition's colour values make its endpoints.</summary>
    public readonly int ModeOf(int partition) => (m_Modes >> (partition * 4)) & 15;

    private void ReadModes(UInt128 block, ref int end)
    {
        ColorStart = Partitions == 1 ? 17 : 29;
        PatternSeed = block.Field(13, 10);
        if (Partitions == 1 || block.Field(23, 2) == 0)
        {
            m_Modes = block.Field(ColorStart - 4, 4) * 0x1111;
        }
        else
        {
            // Modes of two neighbouring classes: a bit for each partition's class, then two for each one's mode in it.
            int extra = (3 * Partitions) - 4;
            end -= extra;
            int bits = block.Field(25, 4) | (block.Field(end, extra) << 4);
            for (int i = 0; i < Partitions; i++)
            {
                int modeClass = block.Field(23, 2) - 1 + ((bits >> i) & 1);
                m_Modes |= ((modeClass * 4) + ((bits >> (Partitions + (2 * i))) & 3)) << (i * 4);
            }
        }

        for (int i = 0; i < Partitions; i++)
        {
            ColorCount += Endpoints.ValueCountOf(ModeOf(i));
        }
    }

    /// <summary>Colours use the finest range that fits into the bits that are left.</summary>
    private bool ChooseColorRange(int bits)
    {
        for (int i = ValueRange.All.Length - 1; ValueRange.All[i].Levels >= 6; i--)
        {
            if (ValueRange.All[i].BitsFor(ColorCount) <= bits)
            {
                ColorRange = ValueRange.All[i];
                return true;
            }
        }

        return false;
    }
}
