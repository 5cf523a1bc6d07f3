using Engine.Graphics;

namespace Baker;

/// <summary>
/// Writes ASTC blocks of one colour each. That is the only kind that loses nothing, and one trace of colour would show a
/// hidden piece.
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
