/*
 * Maps the upload and download of file contents, which travel as form posts and not as encoded
 * calls. Both work on the FileStore that also serves the calls about files, so an upload shows up
 * there at once. A group filter checks the bearer token before any of these endpoints runs.
 */
using System.Globalization;
using DevServer.Calls;
using Tavu;

namespace DevServer.Files;

/// <summary>The HTTP endpoints through which files travel.</summary>
internal static class FileTransfer
{
    public static void MapFileTransfer(this IEndpointRouteBuilder endpoints, string basePath, FileStore store, string appKey)
    {
        RouteGroupBuilder service = endpoints.MapGroup(basePath).AddEndpointFilter(async (call, next) =>
            TokenClaims.CheckBearer(call.HttpContext, appKey) is null ? Results.Unauthorized() : await next(call));

        const string upload = "/file.FileService.UploadFile/{**resID}";
        // The group's filter applies here too, so this answers 204 only with a valid token,
        // otherwise 401.
        service.MapMethods(upload, [HttpMethods.Options], () => Results.NoContent());
        // A refused upload still has HTTP status 200; its code stands in the JSON body. A failed
        // download below uses the HTTP status instead.
        service.MapPost(upload, async (HttpContext context, string? resID) => Results.Text(
            JsonUtils.SerializeObject(await Receive(await context.Request.ReadFormAsync(), store, resID ?? "")),
            "application/json"));
        service.MapPost("/file.FileService.DownloadFile/{**resID}", async (HttpContext context, string? resID) =>
        {
            IFormCollection form = await context.Request.ReadFormAsync();
            return store.Find(resID ?? "", form["filePath"]) is { } file
                ? Results.Bytes(file.Data)
                : Results.Text("file not found", statusCode: StatusCodes.Status404NotFound);
        });
    }

    private static async Task<Response<string>> Receive(IFormCollection form, FileStore store, string resID)
    {
        // An absent filePath reads as an empty string, which is refused like a missing file.
        if (form.Files["file"] is not { } sent || form["filePath"].ToString() is not { Length: > 0 } path)
        {
            return new Response<string> { Code = 400, Error = "filePath or file is missing" };
        }

        // Compared as text, so for 12 bytes only "12" will do, not "012"; a missing field fails as
        // well.
        if (form["fileSize"] != sent.Length.ToString(CultureInfo.InvariantCulture))
        {
            return new Response<string> { Code = 400, Error = "fileSize is not the size of the file" };
        }

        using var data = new MemoryStream();
        await sent.CopyToAsync(data);
        store.Put(resID, path, data.ToArray());
        return new Response<string> { RawData = path };
    }
}
