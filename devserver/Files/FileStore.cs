/*
 * Holds uploaded files in a dictionary and answers the remote methods that describe, delete and
 * list them. The bytes themselves come and go through FileTransfer, which calls Put and Find on
 * the same instance; AddTo registers the other methods as handlers. Transfers and calls can
 * overlap, which the concurrent dictionary allows for.
 */
using System.Collections.Concurrent;
using System.Security.Cryptography;
using DevServer.Calls;
using Tavu;
using Tavu.Scheme;

namespace DevServer.Files;

/// <summary>The backend's files, in memory, and the remote methods that tell about them.</summary>
internal sealed class FileStore
{
    /// <summary>
    /// The same path under two resource ids names two files; Put replaces the file of an equal key.
    /// </summary>
    private readonly ConcurrentDictionary<(string ResID, string Path), StoredFile> files = new();

    public void Put(string resID, string path, byte[] data) =>
        files[(resID, path)] = new StoredFile(data, DateTimeOffset.UtcNow);

    /// <summary>
    /// A null path is looked up as "", since the key's path must not be null.
    /// </summary>
    public StoredFile? Find(string resID, string? path) => files.GetValueOrDefault((resID, path ?? ""));

    /// <summary><paramref name="endpoint"/> gives the base address of the transfer endpoints.</summary>
    public void AddTo(ServiceRoutes services, Func<string> endpoint)
    {
        // The address is asked for at each call, because the server's port may be known only after
        // it has started.
        services.On<GetEndpointArgs, GetEndpointReply>(
            FileService.RouteGetEndpoint(), (_, _) => new GetEndpointReply { Endpoint = endpoint() });
        services.On<StatFileArgs, StatFileReply>(FileService.RouteStatFile(""), (args, call) =>
            new StatFileReply { Entry = Existing(call, args.FilePath).Describe(args.FilePath) });
        services.On<DeleteFileArgs, DeleteFileReply>(FileService.RouteDeleteFile(""), (args, call) =>
        {
            // Called for its exception alone: a missing file answers 404 instead of a deletion
            // that did nothing.
            Existing(call, args.FilePath);
            files.TryRemove((call.ResID, args.FilePath!), out _);
            return new DeleteFileReply();
        });
        services.On<ListFilesArgs, ListFilesReply>(
            FileService.RouteListFiles(""), (args, call) => new ListFilesReply { Entrys = [.. List(call.ResID, args)] });
    }

    private StoredFile Existing(Call call, string? path) =>
        Find(call.ResID, path) ?? throw new ServiceException(404, "file not found");

    /// <summary>
    /// Pages through paths in ordinal order, which the filter and the sort must share. With files
    /// a, b and c, a limit of 2 gives a and b; StartAfter "b" then gives c, as the start itself is
    /// left out. A limit of 0 or less means no limit.
    /// </summary>
    private IEnumerable<FileEntry> List(string resID, ListFilesArgs args) => files
        .Where(file => file.Key.ResID == resID
            && file.Key.Path.StartsWith(args.PathPrefix ?? "", StringComparison.Ordinal)
            && string.CompareOrdinal(file.Key.Path, args.StartAfter ?? "") > 0)
        .OrderBy(file => file.Key.Path, StringComparer.Ordinal)
        .Take(args.Limit > 0 ? args.Limit : int.MaxValue)
        .Select(file => file.Value.Describe(file.Key.Path));

    public sealed record StoredFile(byte[] Data, DateTimeOffset Modified)
    {
        /// <summary>
        /// The hash is computed anew from the whole content at each call, so listing many large
        /// files costs time.
        /// </summary>
        public FileEntry Describe(string? path) => new()
        {
            Name = path,
            Size = Data.Length,
            Etag = Convert.ToHexStringLower(MD5.HashData(Data)),
            LastModified = Modified.ToUnixTimeMilliseconds(),
        };
    }
}
