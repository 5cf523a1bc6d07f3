using zorv.utils;

namespace battlelogic.clientframework;

public interface IMsgDecoder
{
    /// <summary>Takes one frame; null when it has not arrived whole.</summary>
    object? Decode(IByteBufferReader buf);
}
