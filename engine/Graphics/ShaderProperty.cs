using System.Collections.Concurrent;

namespace Engine.Graphics;

/// <summary>Numbers for the names of shader properties, so that a frame compares no text. A number holds for the process.</summary>
public static class ShaderProperty
{
    private static readonly ConcurrentDictionary<string, int> s_Ids = new();
    private static readonly List<string> s_Names = [];

    public static int ToId(string name)
    {
        if (s_Ids.TryGetValue(name, out int known))
        {
            return known;
        }

        lock (s_Names)
        {
            return s_Ids.GetOrAdd(name, added =>
            {
                s_Names.Add(added);
                return s_Names.Count - 1;
            });
        }
    }

    public static string NameOf(int id)
    {
        lock (s_Names)
        {
            return s_Names[id];
        }
    }
}
