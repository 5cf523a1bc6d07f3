namespace zorv.utils;

/// <summary>Names a slice of a shared array; nothing is copied.</summary>
public readonly struct BlockByteBuffer(byte[] buffer, int offset, int length)
{
    public byte[] Buffer { get; } = buffer;

    /// <summary>Absolute index into <see cref="Buffer"/>.</summary>
    public int Offset { get; } = offset;

    public int Length { get; } = length;
}
