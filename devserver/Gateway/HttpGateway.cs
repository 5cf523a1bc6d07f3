/*
 * Serves one call per request: it checks the bearer token, gathers encoding, headers, body and
 * route into a Call, and writes back what ServiceRoutes answers. An error of the call travels as a
 * code in the encoded reply, with the HTTP status left at 200; only a refused token gives 401.
 */
using System.Net;
using DevServer.Calls;
using Microsoft.AspNetCore.Http.Features;
using Tavu;

namespace DevServer.Gateway;

/// <summary>The backend's HTTP gateway: one POST for each call, its route URL-encoded behind the base address.</summary>
internal sealed class HttpGateway(ServiceRoutes services, string appKey)
{
    private const string HeaderPrefix = "Velk-";

    public async Task Serve(HttpContext context, string basePath)
    {
        if (TokenClaims.CheckBearer(context, appKey) is not { } claims)
        {
            context.Response.StatusCode = StatusCodes.Status401Unauthorized;
            return;
        }

        // Needs the exact value; any other content type, even with a parameter added, is read as
        // JSON.
        bool isProtobuf = context.Request.ContentType == "application/x-protobuf";
        Protocol protocol = isProtobuf ? Protocol.Protobuf : Protocol.Json;
        var headers = context.Request.Headers
            .Where(header => header.Key.StartsWith(HeaderPrefix, StringComparison.OrdinalIgnoreCase))
            .ToDictionary(header => header.Key, header => WebUtility.UrlDecode(header.Value.ToString()));
        using var body = new MemoryStream();
        await context.Request.Body.CopyToAsync(body);

        // As it was sent: the path of the request is decoded in part.
        string target = context.Features.GetRequiredFeature<IHttpRequestFeature>().RawTarget;
        // For "/api/club.ClubService.GetClub%2F7" and base "/api" this gives
        // "club.ClubService.GetClub/7", which Call splits into route and resource id 7.
        string route = WebUtility.UrlDecode(target[basePath.Length..].TrimStart('/'));
        byte[] reply = await services.Answer(new Call(route, protocol, body.ToArray(), headers, claims));
        context.Response.ContentType = isProtobuf ? "application/x-protobuf" : "application/json";
        await context.Response.Body.WriteAsync(reply);
    }
}
