/*
 * Turns baked bytes into animations, matrices and texture blocks. It only moves forward, so the
 * caller must ask in the order of the bytes, as SkeletonGpuData.InitAnimationData does. Counts
 * pass through CheckCount, and impossible ones end in an InvalidDataException.
 */
using System.Numerics;
using Engine.Graphics;

namespace Skeleton.Gpu;

/// <summary>Reads the records of baked bytes. Every count is checked against the remaining bytes before anything is allocated.</summary>
internal sealed class BakedReader(byte[] bytes) : BinaryReader(new MemoryStream(bytes, writable: false))
{
    /// <summary>
    /// An empty name takes 1 byte for its length, and the four integers after it take 16.
    /// </summary>
    private const int LeastAnimationBytes = 17;
    /// <summary>
    /// Time, integer and float take 12 bytes, an empty name 1 and the flag for the optional string
    /// 1.
    /// </summary>
    private const int LeastEventBytes = 14;
    /// <summary>
    /// Six floats of 4 bytes.
    /// </summary>
    private const int MatrixBytes = 24;

    public Animation[] ReadAnimations() => ReadMany(ReadInt32(), LeastAnimationBytes, "animations", ReadAnimation);

    public Matrix4x4[] ReadMatrices(int count) => ReadMany(count, MatrixBytes, "attack matrices", ReadMatrix);

    public TextureBlock ReadTexture(TextureFormat format)
    {
        (int width, int height, int count) = (ReadInt32(), ReadInt32(), ReadInt32());
        CheckCount(count, 1, "bytes of a texture");
        if (width <= 0 || height <= 0 || count != Texture2D.ByteCountOf(width, height, format))
        {
            throw new InvalidDataException($"A {width} x {height} texture of format {format} can't have {count} bytes.");
        }

        // The block is a view of the array, not a copy, so the stream has to be moved past it by
        // hand.
        var block = new TextureBlock(width, height, format, bytes.AsMemory((int)BaseStream.Position, count));
        BaseStream.Position += count;
        return block;
    }

    private Animation ReadAnimation()
    {
        (string name, int frameOffset, int frameCount, int fps) = (ReadString(), ReadInt32(), ReadInt32(), ReadInt32());
        // An animation without frames may lack a rate: 1f / 0 gives infinity in its constructor,
        // not an exception.
        if (frameCount > 0 && fps <= 0)
        {
            throw new InvalidDataException($"The animation \"{name}\" has {fps} frames a second.");
        }

        int eventCount = ReadInt32();
        // A negative count is treated like zero and gives no events.
        AnimationEvent[]? events = eventCount > 0 ? ReadMany(eventCount, LeastEventBytes, "events", ReadEvent) : null;
        return new Animation(name, fps, frameOffset, frameCount, events);
    }

    /// <summary>
    /// Arguments are evaluated from left to right, so their order here is the order of the bytes.
    /// </summary>
    private AnimationEvent ReadEvent() => new(ReadSingle(), ReadString(), ReadInt32(), ReadSingle(), ReadBoolean() ? ReadString() : null);

    // The bytes hold the two rows of a matrix for column vectors.
    private Matrix4x4 ReadMatrix() => Matrix4x4.Identity with
    {
        M11 = ReadSingle(),
        M21 = ReadSingle(),
        M41 = ReadSingle(),
        M12 = ReadSingle(),
        M22 = ReadSingle(),
        M42 = ReadSingle(),
    };

    private T[] ReadMany<T>(int count, int leastBytes, string what, Func<T> read)
    {
        CheckCount(count, leastBytes, what);
        return [.. Enumerable.Range(0, count).Select(_ => read())];
    }

    private void CheckCount(int count, int leastBytes, string what)
    {
        long left = bytes.Length - BaseStream.Position;
        // Dividing avoids the overflow that multiplying the count could cause. With 100 bytes
        // left, at most 4 matrices of 24 bytes pass.
        if (count < 0 || count > left / leastBytes)
        {
            throw new InvalidDataException($"{count} {what} can't be in the {left} bytes that are left.");
        }
    }

    public sealed record TextureBlock(int Width, int Height, TextureFormat Format, ReadOnlyMemory<byte> Texels)
    {
        public Texture2D ToTexture() => new(Width, Height, Format, Texels.Span) { FilterMode = FilterMode.Point };
    }
}
