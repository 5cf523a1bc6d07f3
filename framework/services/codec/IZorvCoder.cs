namespace zorv.codec;

/// <summary>Turns a T into an R.</summary>
public interface IZorvCoder<T, R>
{
    R Code(T val);
}

/// <inheritdoc cref="IZorvCoder{T, R}"/>
public delegate R ZorvCoder<T, R>(T val);
