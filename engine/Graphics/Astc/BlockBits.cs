/*
 * Cuts bit fields out of a 128-bit block and turns its bit order around, by mirroring each half
 * and swapping the two.
 */
using System.Buffers.Binary;

namespace Engine.Graphics.Astc;

internal static class BlockBits
{
    /// <summary>
    /// A count of 0 makes the mask 0 and so the value 0, on which ranges without plain bits rely.
    /// </summary>
    public static int Field(this UInt128 bits, int start, int count) => (int)(bits >> start) & ((1 << count) - 1);

    public static UInt128 Reversed(this UInt128 bits) => new(Reversed((ulong)bits), Reversed((ulong)(bits >> 64)));

    private static ulong Reversed(ulong bits)
    {
        bits = ((bits >> 1) & 0x5555555555555555) | ((bits & 0x5555555555555555) << 1);
        bits = ((bits >> 2) & 0x3333333333333333) | ((bits & 0x3333333333333333) << 2);
        bits = ((bits >> 4) & 0x0F0F0F0F0F0F0F0F) | ((bits & 0x0F0F0F0F0F0F0F0F) << 4);
        return BinaryPrimitives.ReverseEndianness(bits);
    }
}
