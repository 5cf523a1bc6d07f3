using System.Globalization;

namespace Tavu;

/// <summary>The settings of one call, folded from the options that the caller passed.</summary>
public class CallOptions
{
    private OrderedDictionary<string, string>? headers;

    private CallOptions()
    {
    }

    /// <summary>Below 1: the call has no time-out of its own.</summary>
    public int TimeoutMS { get; private set; }

    /// <summary>Account id claim, sent when at least 1.</summary>
    public long SAID { get; private set; }

    /// <summary>User id claim, sent when at least 1.</summary>
    public long SUID { get; private set; }

    /// <summary>Replaces the stub's resource id in the route.</summary>
    public string? ResID { get; private set; }

    /// <summary>Extra headers without their prefix, in the order in which they were first set.</summary>
    public IReadOnlyDictionary<string, string>? Headers => headers;

    /// <summary>Without one, the invoker's own encoding applies.</summary>
    public Protocol? Protocol { get; private set; }

    /// <summary>Applies the options in order; none at all give null.</summary>
    public static CallOptions? build(params CallOption[]? callOptions)
    {
        if (callOptions is null || callOptions.Length == 0)
        {
            return null;
        }

        var options = new CallOptions();
        foreach (CallOption option in callOptions)
        {
            option(options);
        }

        return options;
    }

    public static CallOption WithTimeout(int timeoutMS) => options => options.TimeoutMS = timeoutMS;

    public static CallOption WithSAID(long aid) => options => options.SAID = aid;

    public static CallOption WithSUID(long uid) => options => options.SUID = uid;

    public static CallOption WithResID(string? resID) => options => options.ResID = resID;

    public static CallOption WithProtocol(Protocol protocol) => options => options.Protocol = protocol;

    /// <summary>Merges the headers into those already set; an entry without a value changes nothing.</summary>
    public static CallOption WithHeaders(IReadOnlyDictionary<string, string> headers) =>
        options => options.Merge(headers!);

    /// <summary>The headers that the content-security provider asks for.</summary>
    public static CallOption WithAceParams(
        int accType, string? openId, string? roleName, int roleLevel, int sceneId, int platId, int worldId) =>
        options => options.Merge(
        [
            new("Ace-AccType", Text(accType)),
            new("Ace-OpenId", openId),
            new("Ace-RoleName", roleName),
            new("Ace-RoleLevel", Text(roleLevel)),
            new("Ace-SceneId", Text(sceneId)),
            new("Ace-PlatId", Text(platId)),
            new("Ace-WorldId", Text(worldId)),
        ]);

    /// <summary>The headers that name the publisher's channels.</summary>
    public static CallOption WithVostrelParams(
        long accountId, string? channelId, string? mainChannel, string? secondChannel, int scene = 1) =>
        options => options.Merge(
        [
            new("Qx-AccountId", Text(accountId)),
            new("Qx-ChannelId", channelId),
            new("Qx-MainChannel", mainChannel),
            new("Qx-SecondChannel", secondChannel),
            new("Qx-Scene", Text(scene)),
        ]);

    /// <summary>
    /// The headers of a WebSocket frame. A custom header named like a claim that is set too is refused, so that no
    /// call carries two identities.
    /// </summary>
    internal IDictionary<string, List<string>>? BuildHeader()
    {
        if (headers is null && SUID == 0 && SAID == 0)
        {
            return null;
        }

        var header = new OrderedDictionary<string, List<string>>();
        foreach ((string name, string value) in headers ?? [])
        {
            header.Add("Velk-" + name, [value]);
        }

        if (SAID >= 1)
        {
            header.Add("Velk-Claims-Said", [Text(SAID)]);
        }

        if (SUID >= 1)
        {
            header.Add("Velk-Claims-Suid", [Text(SUID)]);
        }

        return header;
    }

    private static string Text(long number) => number.ToString(CultureInfo.InvariantCulture);

    private void Merge(IEnumerable<KeyValuePair<string, string?>> added)
    {
        headers ??= [];
        foreach ((string name, string? value) in added)
        {
            if (value is not null)
            {
                headers[name] = value;
            }
        }
    }
}
