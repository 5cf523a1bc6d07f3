using Microsoft.Extensions.FileProviders;

namespace DevServer.Content;

/// <summary>Plays the content network: catalogs, bundles and resource versions are files of one folder.</summary>
public static class ContentFolder
{
    /// <summary>Serves the folder's files below <c>/content</c>.</summary>
    public static void MapContent(this IEndpointRouteBuilder endpoints, string folder)
    {
        var files = new PhysicalFileProvider(Path.GetFullPath(folder));
        endpoints.MapGet("/content/{**path}", (string path) =>
            files.GetFileInfo(path) is { Exists: true, PhysicalPath: { } file } ? Results.File(file) : Results.NotFound());
    }
}
