namespace zorv.codec;

/// <summary>Writes a T into a stream.</summary>
public interface IStreamZorvCoder<T>
{
    bool Code(MemoryStream stream, T val);
}

/// <inheritdoc cref="IStreamZorvCoder{T}"/>
public delegate bool StreamZorvCoder<T>(MemoryStream stream, T val);
