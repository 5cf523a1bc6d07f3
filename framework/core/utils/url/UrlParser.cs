using System.Globalization;

namespace zorv.utils;

/// <summary>
/// The parts of a connection address with one or more hosts: schema://user:password@host:port,host/path?key=value.
/// Nothing is decoded.
/// </summary>
public class UrlParser
{
    public static readonly string SCHEMA_GAP = "://";
    public static readonly string USERPASS_GAP = "@";
    public static readonly string PATH_GAP = "/";
    public static readonly string OPT_GAP = "?";
    public static readonly char OPTSUB_GAP = '&';

    public string Schema { get; private set; } = "";

    public string? UserName { get; private set; }

    public string? Password { get; private set; }

    public List<Host> Hosts { get; private set; } = [];

    /// <summary>With the "/" it begins with.</summary>
    public string? Path { get; private set; }

    public Dictionary<string, string> Options { get; } = [];

    /// <summary>The options with their keys in lower case.</summary>
    public Dictionary<string, string> OptionsLower { get; } = [];

    public static UrlParser Parse(string uri)
    {
        int gap = uri.IndexOf(SCHEMA_GAP, StringComparison.Ordinal);
        if (gap < 1)
        {
            throw Error("schema error, invalid uri ", uri);
        }

        var parser = new UrlParser { Schema = uri[..gap] };
        string rest = uri[(gap + SCHEMA_GAP.Length)..];

        // The first "@" counts, even behind the hosts.
        if (Cut(ref rest, USERPASS_GAP, out string? behindUser))
        {
            parser.SetUser(rest, uri);
            rest = behindUser;
        }

        if (Cut(ref rest, OPT_GAP, out string? query))
        {
            parser.SetOptions(query, uri);
        }

        if (Cut(ref rest, PATH_GAP, out string? path))
        {
            parser.Path = PATH_GAP + path;
        }

        parser.Hosts = rest.Split(',').Select(host => ParseHost(host, uri)).ToList();
        return parser;
    }

    public static string BuildUrl(UrlParser cs) =>
        BuildUrl(cs.Schema, cs.UserName, cs.Password, [.. cs.Hosts.Select(host => host.ToString())], cs.Path, cs.Options);

    public static string BuildUrl(
        string schema, string? user, string? passwd, string[] hosts, string? path, IDictionary<string, string>? args)
    {
        Args.Verify(hosts is { Length: > 0 } && !StringUtil.IsEmpty(schema), "url format error");
        string userPart = StringUtil.IsEmpty(user) && StringUtil.IsEmpty(passwd) ? "" : $"{user}:{passwd}{USERPASS_GAP}";
        string query = args is { Count: > 0 }
            ? OPT_GAP + string.Join(OPTSUB_GAP, args.Select(arg => $"{arg.Key}={arg.Value}"))
            : "";
        return schema + SCHEMA_GAP + userPart + string.Join(',', hosts) + path + query;
    }

    public string GetHostStr() => string.Join(',', Hosts);

    private static bool Cut(ref string text, string gap, out string behind)
    {
        int index = text.IndexOf(gap, StringComparison.Ordinal);
        behind = index < 0 ? "" : text[(index + gap.Length)..];
        if (index >= 0)
        {
            text = text[..index];
        }

        return index >= 0;
    }

    private static Host ParseHost(string text, string uri) => text.Split(':') switch
    {
        [var ip] => new Host(ip, null),
        [var ip, var port] when int.TryParse(port, CultureInfo.InvariantCulture, out int number) => new Host(ip, number),
        [_, _] => throw new FormatException("port error, invalid uri " + Mask(uri)),
        _ => throw Error("host and port error, invalid uri ", uri),
    };

    private static Exception Error(string message, string uri) => new(message + Mask(uri));

    // Messages end up in logs: no user and password in them. A password may hold an "@" itself.
    private static string Mask(string uri)
    {
        int userEnd = uri.LastIndexOf(USERPASS_GAP, StringComparison.Ordinal);
        if (userEnd < 0)
        {
            return uri;
        }

        int gap = uri.IndexOf(SCHEMA_GAP, StringComparison.Ordinal);
        int userStart = gap < 0 || gap > userEnd ? 0 : gap + SCHEMA_GAP.Length;
        return $"{uri[..userStart]}***{uri[userEnd..]}";
    }

    private void SetUser(string text, string uri)
    {
        string[] parts = text.Split(':');
        if (parts.Length > 2)
        {
            throw Error("username and pass error, invalid uri  ", uri);
        }

        UserName = parts[0];
        Password = parts.ElementAtOrDefault(1);
    }

    private void SetOptions(string query, string uri)
    {
        foreach (string option in query.Split(OPTSUB_GAP, StringSplitOptions.RemoveEmptyEntries))
        {
            if (option.Split('=') is not [var key, var value])
            {
                throw Error("options parse error, invalid uri ", uri);
            }

            if (!Options.TryAdd(key, value) || !OptionsLower.TryAdd(key.ToLowerInvariant(), value))
            {
                throw Error("options duplicate error, invalid uri ", uri);
            }
        }
    }

    public class Host
    {
        public Host()
        {
        }

        public Host(string ip, int? port)
        {
            Ip = ip;
            Port = port;
        }

        /// <summary>Any host text, not only an address.</summary>
        public string Ip { get; set; } = "";

        public int? Port { get; set; }

        public override string ToString() =>
            Port is { } port ? Ip + ":" + port.ToString(CultureInfo.InvariantCulture) : Ip;
    }
}
