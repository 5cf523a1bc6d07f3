/*
 * Serves settings from its own copy of a map, so later changes to the source don't show. Cfgs
 * exposes that copy itself, and writes through it change what Get returns.
 */
namespace zorv.config;

/// <summary>Configuration values of one map, which is copied.</summary>
public class Properties(IDictionary<string, string> cfgs) : IProperties
{
    public IDictionary<string, string> Cfgs { get; } = new Dictionary<string, string>(cfgs);

    public int Count => Cfgs.Count;

    public string? Get(string key) => Cfgs.TryGetValue(key, out string? value) ? value : null;

    public bool ContainsKey(string key) => Cfgs.ContainsKey(key);
}
