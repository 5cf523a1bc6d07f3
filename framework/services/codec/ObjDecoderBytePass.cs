namespace zorv.codec;

/// <summary>Passes a copy of the bytes on.</summary>
public class ObjDecoderBytePass : IObjDecoder
{
    public object[] Decode(byte[] data, int len) => [data.AsSpan(0, len).ToArray()];
}
