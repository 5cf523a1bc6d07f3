using System.Collections.Concurrent;

namespace Engine.Graphics;

/// <summary>Numbers for the names of shader properties, so that a frame compares no text. A number holds for the process.</summary>
public static class ShaderProperty
{
    private static readonly ConcurrentDictionary<string, int> s_ids = new();
    private static readonly List<string> s_names = [];

    public static int ToId(string name)
    {
        if (s_ids.TryGetValue(name, out var known))
        {
            return known;
        }
        lock (s_names)
        {
            return s_ids.GetOrAdd(name, added =>
            {
                s_names.Add(added);
                return s_names.Count - 1;
            });
        }
    }

    public static string NameOf(int id)
    {
        lock (s_names)
        {
            return s_names[id];
        }
    }
}
