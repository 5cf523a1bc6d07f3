using Engine.Net;

namespace Engine.Assets;

/// <summary>Where content may be downloaded from: over a protected connection, or from this machine.</summary>
public static class SafeAddress
{
    /// <exception cref="UnsafeContentException">Somebody on the way could read or change what comes from there.</exception>
    public static Uri Check(string address) => Uri.TryCreate(address, UriKind.Absolute, out Uri? uri) && IsSafe(uri)
        ? uri
        : throw new UnsafeContentException($"\"{address}\" is no https address: plain http is only for this machine.");

    /// <summary>A GET request that also refuses redirects to unsafe addresses.</summary>
    /// <exception cref="UnsafeContentException">The address itself is unsafe.</exception>
    public static WebRequest Get(string address) => new("GET", Check(address).AbsoluteUri) { AllowsRedirect = IsSafe };

    private static bool IsSafe(Uri address) =>
        address.Scheme == Uri.UriSchemeHttps || (address.Scheme == Uri.UriSchemeHttp && address.IsLoopback);
}
