/*
 * Holds a frame's bytes, decoding them as UTF-8 whenever Text is read.
 */
using System.Text;

namespace DevServer.Gateway;

public sealed record GatewayFrame(byte[] Data, bool IsText)
{
    public string Text => Encoding.UTF8.GetString(Data);
}
