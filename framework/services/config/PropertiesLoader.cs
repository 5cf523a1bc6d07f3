/*
 * Turns configuration text into a Properties object. LoadPropertiesFromFile parses the main file,
 * merges the files it lists, lays the replacement values on top and only then resolves
 * placeholders, so a value may refer to a key from any of these sources. ResolvePlaceHolder works
 * in passes over the unresolved values, with ReplaceLastHolder replacing one placeholder at a
 * time. Malformed lines, duplicate keys between files and placeholders that can't be resolved end
 * in exceptions.
 */
namespace zorv.config;

/// <summary>
/// Reads files of key = value lines. Lines that begin with # are comments. A value may name other keys between
/// "${" and "}", and the key "app.cfgs" lists further files, separated by commas.
/// </summary>
public static class PropertiesLoader
{
    private const string HolderStart = "${";
    private const string HolderEnd = "}";
    private const string APP_CFGFILEKEY = "app.cfgs";
    /// <summary>
    /// Stops values that make progress without end, such as one that names a base key x whose own
    /// value is "${x}". It also limits a single value to this many replacements.
    /// </summary>
    private const int MaxResolvePasses = 1024;

    private static readonly char[] TrimChar = [' ', '\t', '\r', '\n'];

    /// <summary>Reads the text of one file, leaving its placeholders as they are.</summary>
    public static Dictionary<string, string> LoadProperties(string data)
    {
        var cfgs = new Dictionary<string, string>();
        foreach (string line in data.Split('\n'))
        {
            string text = line.Trim(TrimChar);
            if (text.Length == 0 || text[0] == '#')
            {
                continue;
            }

            // Only the first = separates, so "a = b=c" gives key a and value "b=c". An index of 0
            // would mean an empty key and is refused like a missing =, while an empty value is
            // allowed.
            int equal = text.IndexOf('=');
            if (equal < 1)
            {
                throw new Exception($"configure line format error:missing char = [{line}]");
            }

            string key = text[..equal].Trim(TrimChar);
            string value = text[(equal + 1)..].Trim(TrimChar);
            if (!cfgs.TryAdd(key, value))
            {
                throw new Exception($"duplicate property key [{key}={value}]");
            }
        }

        return cfgs;
    }

    /// <summary>Reads a file and those that it lists, then resolves the placeholders of all together.</summary>
    /// <param name="replaceProperties">Values that replace those of the files.</param>
    public static Properties LoadPropertiesFromFile(string fileName, IProperties? replaceProperties)
    {
        Dictionary<string, string> cfgs = LoadProperties(File.ReadAllText(fileName));
        // The list is read before placeholders are resolved, so its file names are taken
        // literally. Relative names start from the process's current directory, not from the main
        // file's folder.
        if (cfgs.TryGetValue(APP_CFGFILEKEY, out string? included))
        {
            foreach (string piece in included.Split(','))
            {
                foreach ((string key, string value) in LoadProperties(File.ReadAllText(piece.Trim(TrimChar))))
                {
                    // A listed file can't list further files, because its own "app.cfgs" would be
                    // a duplicate of the main file's key.
                    if (!cfgs.TryAdd(key, value))
                    {
                        throw new Exception($"config file load failed, duplicate config key [{fileName},{piece}:{key}]");
                    }
                }
            }
        }

        if (replaceProperties is not null)
        {
            foreach ((string key, string value) in replaceProperties.Cfgs)
            {
                // Overwriting is intended here, unlike between files. A replaced "app.cfgs" loads
                // nothing, as the files have been read by now.
                cfgs[key] = value;
            }
        }

        return new Properties(ResolvePlaceHolder(cfgs));
    }

    public static Dictionary<string, string> ResolvePlaceHolder(IDictionary<string, string> rawcfgs) =>
        ResolvePlaceHolder(rawcfgs, new Dictionary<string, string>());

    /// <summary>Resolves the placeholders of <paramref name="rawcfgs"/>, which may also name keys of the base.</summary>
    public static Dictionary<string, string> ResolvePlaceHolder(
        IDictionary<string, string> rawcfgs, IDictionary<string, string> baseCfgs)
    {
        // Copying the base keeps the caller's map unchanged. Add below throws if a raw key without
        // a placeholder is also in the base.
        var resolved = new Dictionary<string, string>(baseCfgs);
        var pending = new Dictionary<string, string>();
        foreach ((string key, string value) in rawcfgs)
        {
            (value.Contains(HolderStart) ? pending : resolved).Add(key, value);
        }

        bool progress = true;
        for (int pass = 0; pass < MaxResolvePasses && progress; pass++)
        {
            progress = false;
            // The snapshot of the keys allows entries to be removed from pending inside the loop.
            foreach (string key in pending.Keys.ToArray())
            {
                if (!ReplaceLastHolder(key, pending[key], resolved, out string value))
                {
                    continue;
                }

                progress = true;
                if (value.Contains(HolderStart))
                {
                    pending[key] = value;
                }
                else
                {
                    // With a=${b}, b=${c} and c=1, b moves to resolved in the first pass, and a
                    // follows in the second at the latest.
                    pending.Remove(key);
                    resolved[key] = value;
                }
            }
        }

        // What is left names unknown keys, forms a cycle such as a=${b} and b=${a}, or ran into
        // the pass limit.
        if (pending.Count > 0)
        {
            string keys = string.Concat(pending.Keys.Select(key => key + ","));
            throw new Exception($"properties parse failed, unresolve properties : {keys}");
        }

        // Only the raw keys are returned; base keys serve for lookup alone.
        return rawcfgs.Keys.ToDictionary(key => key, key => resolved[key]);
    }

    /// <summary>Taking the last placeholder first resolves nested ones from the inside out.</summary>
    private static bool ReplaceLastHolder(
        string key, string value, Dictionary<string, string> resolved, out string replaced)
    {
        replaced = value;
        // The value must contain "${", which holds for everything in pending; otherwise start
        // would be -1 and the next search would throw.
        int start = value.LastIndexOf(HolderStart, StringComparison.Ordinal);
        int end = value.IndexOf(HolderEnd, start, StringComparison.Ordinal);
        if (end < 0)
        {
            throw new Exception($"place holder format error [{key}:{value}]");
        }

        if (!resolved.TryGetValue(value[(start + HolderStart.Length)..end], out string? target))
        {
            return false;
        }

        // With b=1, "${a${b}}" has its last start at 3 and its end at 6, and becomes "${a1}"; the
        // next pass then looks up a1.
        replaced = string.Concat(value.AsSpan(0, start), target, value.AsSpan(end + HolderEnd.Length));
        return true;
    }
}
