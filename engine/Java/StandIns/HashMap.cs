/*
 * Keeps string keys with nullable values in a dictionary; put returns the value it replaces, and a
 * missing key reads as null, like a stored null.
 */
namespace Engine.Java;

/// <summary>Plays <c>java.util.HashMap</c>.</summary>
public sealed class HashMap
{
    private readonly Dictionary<string, object?> m_Entries = [];

    public object? put(string key, object? value)
    {
        object? previous = m_Entries.GetValueOrDefault(key);
        m_Entries[key] = value;
        return previous;
    }

    public object? get(string key) => m_Entries.GetValueOrDefault(key);

    public override string ToString() => $"{{{string.Join(", ", m_Entries.Select(e => $"{e.Key}={e.Value}"))}}}";
}
