using K4os.Compression.LZ4;
using zorv.codec;
using zorv.utils;

namespace battlelogic.clientframework;

/// <summary>Writes battle messages as frames. Small ones go straight into the writer's array.</summary>
public class BattleProtobufEncoder(Dictionary<Type, IProtoSchema> encoders, ByteBufferPool byteBufferPool) : IMsgEncoder
{
    private const int HEAD_LEN = BattleFrame.HEAD_LEN;

    /// <summary>Longer bodies are compressed; below 1 none are.</summary>
    public int CompressSizeLimit { get; set; }

    public void Encode(object msg, IByteBufferWriter outBuf)
    {
        Type type = msg.GetType();
        if (!encoders.TryGetValue(type, out IProtoSchema? schema))
        {
            throw new Exception($"missing message encoder {type.FullName}");
        }

        // Two bytes carry the id; more would arrive as another schema's.
        Args.Verify(schema.Id is >= short.MinValue and <= ushort.MaxValue, "schema id too large");

        // The body is written to its place behind the head, which comes last, so that a failure leaves no part of a frame.
        BlockByteBuffer block = outBuf.GetWritableBlock();
        int bodyOffset = block.Offset + HEAD_LEN;
        int room = block.Length - HEAD_LEN;
        var body = new MemoryStream(block.Buffer, bodyOffset, room);
        int length = schema.Serialize(msg, body);
        Args.Check(body.Position == length);

        if (CompressSizeLimit >= 1 && length > CompressSizeLimit)
        {
            using var holder = new ByteBufferHolder();
            byte[] target = holder.Get(byteBufferPool);
            int compressed = LZ4Codec.Encode(
                block.Buffer, bodyOffset, length, target, 0, target.Length, LZ4Level.L00_FAST);
            if (compressed > 0 && compressed <= room)
            {
                WriteHead(outBuf, (compressed + HEAD_LEN) | (1 << BattleFrame.COMPRESS_BIT), schema.Id);
                outBuf.WriteBytes(target, 0, compressed);
                return;
            }
        }

        WriteHead(outBuf, length + HEAD_LEN, schema.Id);
        outBuf.SkipBytes(length);
    }

    private static void WriteHead(IByteBufferWriter outBuf, int head, int id)
    {
        outBuf.WriteInt32(head);
        outBuf.WriteInt16(unchecked((short)id));
    }
}
