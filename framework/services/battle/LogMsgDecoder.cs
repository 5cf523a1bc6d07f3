using System.Text;
using zorv.utils;

namespace battlelogic.clientframework;

/// <summary>Reads the texts of log channels, and refuses those of more than 16 MiB.</summary>
public class LogMsgDecoder : IMsgDecoder
{
    private const int MaxTextBytes = 16 * 1024 * 1024;

    /// <summary>Takes all that can be read as one text; null when there is nothing.</summary>
    public string? Decode(IByteBufferReader buf)
    {
        if (buf.ReadableBytes == 0)
        {
            return null;
        }

        BlockByteBuffer data = buf.ReadBlockByteBuffer(buf.ReadableBytes);
        return Decode(data.Buffer, data.Offset, data.Length);
    }

    public string Decode(byte[] data) => Decode(data, 0, data.Length);

    object? IMsgDecoder.Decode(IByteBufferReader buf) => Decode(buf);

    private static string Decode(byte[] data, int offset, int length) =>
        Encoding.UTF8.GetString(GzipUtils.DeCompress(new MemoryStream(data, offset, length), MaxTextBytes));
}
