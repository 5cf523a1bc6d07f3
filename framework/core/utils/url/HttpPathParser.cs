namespace nerithbase.zorv.utils;

/// <summary>A request path and its query options. Nothing is decoded.</summary>
public class HttpPathParser
{
    public static readonly string OPT_GAP = "?";
    public static readonly char OPTSUB_GAP = '&';

    public string Path { get; set; } = "";

    public Dictionary<string, string> Options { get; set; } = [];

    public static HttpPathParser Parse(string path)
    {
        int gap = path.IndexOf(OPT_GAP, StringComparison.Ordinal);
        if (gap < 0)
        {
            return new HttpPathParser { Path = path };
        }

        var parser = new HttpPathParser { Path = path[..gap] };
        foreach (string option in path[(gap + 1)..].Split(OPTSUB_GAP, StringSplitOptions.RemoveEmptyEntries))
        {
            if (option.Split('=') is not [var key, var value])
            {
                throw new Exception("options parse error, invalid path " + path);
            }

            if (!parser.Options.TryAdd(key, value))
            {
                throw new Exception("options duplicate error, invalid path " + path);
            }
        }

        return parser;
    }
}
