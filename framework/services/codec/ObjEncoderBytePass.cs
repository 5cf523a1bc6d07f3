namespace zorv.codec;

/// <summary>Passes byte arrays on as they are.</summary>
public class ObjEncoderBytePass : IObjEncoder
{
    public byte[]? Encode(object? obj) => (byte[]?)obj;
}
