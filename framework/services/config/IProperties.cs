/*
 * Gives read access to string settings; Get can return null, so callers must handle that.
 */
namespace zorv.config;

/// <summary>Configuration values by key.</summary>
public interface IProperties
{
    IDictionary<string, string> Cfgs { get; }

    int Count { get; }

    string? Get(string key);

    bool ContainsKey(string key);
}
