namespace zorv.utils;

/// <summary>Request attributes in front of session attributes. Its own operations write to the session.</summary>
public class SessionContext : IValueAttributes
{
    public IValueAttributes RequestAttributes { get; set; } = new KVAttributes();

    public IValueAttributes SessionAttributes { get; set; } = new KVAttributes();

    public object? GetAttribute(object key) =>
        RequestAttributes.GetAttribute(key) ?? SessionAttributes.GetAttribute(key);

    /// <summary>The value stored under the type itself.</summary>
    public T? GetAttribute<T>() => (T)GetAttribute(typeof(T))!;

    public void PutAttribute(object val) => PutAttribute(val.GetType(), val);

    /// <summary>Stores a value under the type it is passed as, not its own.</summary>
    public void PutAttribute<T>(T val) => SessionAttributes.PutAttribute(typeof(T), val);

    public void SetAttribute(object val) => SetAttribute(val.GetType(), val);

    public void PutAttribute(object key, object? val) => SessionAttributes.PutAttribute(key, val);

    public void SetAttribute(object key, object? val) => SessionAttributes.SetAttribute(key, val);

    public void Clear()
    {
        RequestAttributes.Clear();
        SessionAttributes.Clear();
    }
}
