using Engine;

[Storable]
public class LoginServerInfo
{
    [Stored]
    public string? name;

    [Stored]
    public string? url;

    [Stored]
    public string? token;

    /// <summary>For logs: the token itself stays out.</summary>
    public override string ToString() => $"LoginServerInfo({name}, {url}, {(string.IsNullOrEmpty(token) ? "" : "***")})";
}
