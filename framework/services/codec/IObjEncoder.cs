/*
 * Turns an object into bytes, or null; a factory delegate supplies encoders.
 */
namespace zorv.codec;

public interface IObjEncoder
{
    byte[]? Encode(object? obj);
}

public delegate IObjEncoder ObjEncoderFactory();
