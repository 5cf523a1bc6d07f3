/*
 * Gzips a string's UTF-8 bytes and writes them without a length, since LogMsgDecoder takes all
 * readable bytes as one text.
 */
using System.Text;
using zorv.utils;

namespace battlelogic.clientframework;

/// <summary>Writes the texts of log channels, gzipped.</summary>
public class LogMsgEncoder : IMsgEncoder
{
    public void Encode(object msg, IByteBufferWriter outBuf) => outBuf.WriteBytes(Encode(msg));

    public byte[] Encode(object msg)
    {
        // Anything but a string becomes null here, and GetBytes throws.
        byte[] text = Encoding.UTF8.GetBytes((msg as string)!);
        return GzipUtils.EnCompress(text, 0, text.Length);
    }
}
