/*
 * Turns the first len bytes of a buffer into objects; a factory delegate supplies decoders.
 */
namespace zorv.codec;

public interface IObjDecoder
{
    object[] Decode(byte[] data, int len);
}

public delegate IObjDecoder ObjDecoderFactory();
