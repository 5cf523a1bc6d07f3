/*
 * Turns a message object into bytes at the end of a writer.
 */
using zorv.utils;

namespace battlelogic.clientframework;

public interface IMsgEncoder
{
    /// <summary>Appends one frame.</summary>
    void Encode(object msg, IByteBufferWriter buf);
}
