using Engine.Graphics;

namespace Baker;

/// <summary>
/// Writes ASTC blocks of one colour each. Only those are lossless, and the slightest error would make a hidden piece visible.
/// </summary>
internal static class AstcEncoder
{
    public const int BlockSide = 4;

    // A block of one colour, with low dynamic range, that says nothing of its neighbours.
    private const ulong ConstantBlock = 0xFFFF_FFFF_FFFF_FDFC;

    public static void WriteBlock(BinaryWriter writer, Color32 color)
    {
        writer.Write(ConstantBlock);
        foreach (byte channel in (ReadOnlySpan<byte>)[color.R, color.G, color.B, color.A])
        {
            writer.Write((ushort)(channel * 257));
        }
    }
}
