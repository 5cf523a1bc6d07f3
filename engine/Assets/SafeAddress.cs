namespace Engine.Assets;

/// <summary>Where content may be downloaded from: over a protected connection, or from this machine.</summary>
public static class SafeAddress
{
    /// <exception cref="UnsafeContentException">Somebody on the way could read or change what comes from there.</exception>
    public static Uri Check(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out Uri? uri) && (uri.Scheme == Uri.UriSchemeHttps || (uri.Scheme == Uri.UriSchemeHttp && uri.IsLoopback))
            ? uri
            : throw new UnsafeContentException($"\"{address}\" is no https address: plain http is only for this machine.");
}
