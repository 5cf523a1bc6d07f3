namespace zorv.utils;

/// <summary>Values under keys of any type. Put refuses a key that is taken, Set replaces its value.</summary>
public interface IValueAttributes
{
    object? GetAttribute(object key);

    /// <summary>Stores a value under its own type.</summary>
    void PutAttribute(object val);

    /// <inheritdoc cref="PutAttribute(object)"/>
    void SetAttribute(object val);

    void PutAttribute(object key, object? val);

    void SetAttribute(object key, object? val);

    void Clear();
}
