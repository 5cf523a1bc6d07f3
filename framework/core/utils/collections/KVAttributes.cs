/*
 * Reads go from this map up through a chain of parents, while writes and Clear touch this map
 * alone. The one-argument forms use the value's runtime type as the key.
 */
namespace zorv.utils;

/// <summary>An attribute map that looks in its parent for what it doesn't hold.</summary>
public class KVAttributes(IValueAttributes? parent) : IValueAttributes
{
    private readonly Dictionary<object, object?> kvs = [];
    private IValueAttributes? parent = parent;

    public KVAttributes()
        : this(null)
    {
    }

    public void SetParent(IValueAttributes? parent) => this.parent = parent;

    /// <summary>
    /// A key stored with null counts as found, so it hides the parent's value.
    /// </summary>
    public object? GetAttribute(object key) =>
        kvs.TryGetValue(key, out object? value) ? value : parent?.GetAttribute(key);

    public void PutAttribute(object val) => PutAttribute(val.GetType(), val);

    public void SetAttribute(object val) => SetAttribute(val.GetType(), val);

    public void PutAttribute(object key, object? val) => kvs.Add(key, val);

    public void SetAttribute(object key, object? val) => kvs[key] = val;

    public void Clear() => kvs.Clear();
}
