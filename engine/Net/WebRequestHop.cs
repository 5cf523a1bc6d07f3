namespace Engine.Net;

/// <summary>What a <see cref="WebRequest"/> sends to its address, or to one that it is redirected to.</summary>
internal sealed record WebRequestHop(HttpMethod Method, Uri Address, byte[]? Body, int Redirects = 0)
{
    /// <summary>Where the answer redirects to; none when it doesn't, or leads off a protected connection.</summary>
    public WebRequestHop? Next(HttpResponseMessage response)
    {
        int code = (int)response.StatusCode;
        if (code is not (300 or 301 or 302 or 303 or 307 or 308) || response.Headers.Location is not { } location)
        {
            return null;
        }

        var address = new Uri(Address, location);
        if (address.Scheme != Uri.UriSchemeHttps && address.Scheme != Address.Scheme)
        {
            return null;
        }

        bool becomesGet = code == 303 ? Method != HttpMethod.Head : code < 303 && Method == HttpMethod.Post;
        return new WebRequestHop(becomesGet ? HttpMethod.Get : Method, address, becomesGet ? null : Body, Redirects + 1);
    }

    /// <exception cref="FormatException">A header's name is invalid.</exception>
    public HttpRequestMessage ToMessage(Dictionary<string, string> headers)
    {
        var message = new HttpRequestMessage(Method, Address) { Content = Body is null ? null : new ByteArrayContent(Body) };
        foreach ((string name, string value) in headers)
        {
            if (!message.Headers.TryAddWithoutValidation(name, value)
                && !(message.Content ??= new ByteArrayContent([])).Headers.TryAddWithoutValidation(name, value))
            {
                throw new FormatException($"'{name}' is no valid header name");
            }
        }

        if (Redirects > 0)
        {
            // The token was meant for the first address alone.
            message.Headers.Remove("Authorization");
            message.Content = Body is null ? null : message.Content;
        }

        return message;
    }
}
