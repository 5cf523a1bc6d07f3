namespace zorv.config;

/// <summary>Configuration values of several sources; the first source that has a key gives its value.</summary>
public class PropertiesCompound(params IProperties[] prots) : Properties(Merge(prots))
{
    private static Dictionary<string, string> Merge(IProperties[] prots)
    {
        var merged = new Dictionary<string, string>();
        foreach ((string key, string value) in prots.SelectMany(source => source.Cfgs))
        {
            merged.TryAdd(key, value);
        }

        return merged;
    }
}
