/*
 * Takes one frame from the buffer and turns its body into a message. Decode checks the length,
 * waits until the frame is whole, then picks the schema by id. A plain body is deserialized where
 * it lies, while a compressed one first goes through DecodeCompressed into an array from a holder.
 */
using K4os.Compression.LZ4;
using zorv.codec;
using zorv.utils;

namespace battlelogic.clientframework;

/// <summary>Reads battle messages from frames.</summary>
public class BattleProtobufDecoder(Dictionary<int, IProtoSchema> ecoders, ByteBufferPool byteBufferPool) : IMsgDecoder
{
    private const int HEAD_LEN = BattleFrame.HEAD_LEN;

    // No byte of an LZ4 block stands for more bytes than this.
    private const int MaxExpansion = 255;

    /// <summary>Frames must be shorter than this, and so must their bodies be once decompressed.</summary>
    public int MaxPackageLength { get; set; } = 4 * 1024 * 1024;

    /// <summary>Kept for callers; decoding does not apply it.</summary>
    public ZorvCoder<byte[], byte[]>? BodyCrypt { get; set; }

    public object? Decode(IByteBufferReader buf)
    {
        if (buf.ReadableBytes < HEAD_LEN)
        {
            return null;
        }

        int head = buf.GetInt32();
        // Clears the compression bit, which is the sign bit: a head of 0x80000010 is negative and
        // gives length 16, so 10 bytes of body.
        int length = head & int.MaxValue;
        if (length < HEAD_LEN || length >= MaxPackageLength)
        {
            throw new ArgumentException(length.ToString());
        }

        if (buf.ReadableBytes < length)
        {
            return null;
        }

        // The head is skipped only now, so that an incomplete frame stays in the buffer for the
        // next attempt.
        buf.SkipBytes(sizeof(int));
        short id = buf.ReadInt16();
        BlockByteBuffer body = buf.ReadBlockByteBuffer(length - HEAD_LEN);
        if (!ecoders.TryGetValue(id, out IProtoSchema? schema))
        {
            // By now the frame has been taken from the buffer, so a caller that catches this goes
            // on behind it.
            throw new Exception($"missing message decoder {id}");
        }

        return head < 0 ? DecodeCompressed(schema, body) : Deserialize(schema, body.Buffer, body.Offset, body.Length);
    }

    private static object Deserialize(IProtoSchema schema, byte[] buffer, int offset, int length) =>
        schema.Deserialize(new MemoryStream(buffer, offset, length, writable: false));

    private object DecodeCompressed(IProtoSchema schema, BlockByteBuffer body)
    {
        using var holder = new ByteBufferHolder();
        byte[] target = holder.Get(byteBufferPool);
        // LZ4 answers below zero when the target is too small, so the pool's array is tried first
        // and a larger one only after a failure.
        int length = Decompress(body, target);
        // A body of 1000 bytes allows 255000; one of 20000 would allow 5100000 and is held to the
        // default limit of 4194304. The long keeps the product from overflowing.
        int longest = (int)Math.Min(MaxPackageLength, (long)body.Length * MaxExpansion);
        if (length < 1 && longest > target.Length)
        {
            target = holder.Get(longest);
            length = Decompress(body, target);
        }

        Args.Check(length > 0);
        // Must happen before the method returns, because the holder of the target is disposed
        // then.
        return Deserialize(schema, target, 0, length);
    }

    private static int Decompress(BlockByteBuffer body, byte[] target) =>
        LZ4Codec.Decode(body.Buffer, body.Offset, body.Length, target, 0, target.Length);
}
