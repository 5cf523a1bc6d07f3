using zorv.log;

namespace nerithbase.zorv.utils;

public delegate void FileChangeCallback(string fullpath);

/// <summary>Reports writes to files, on the watchers' own threads.</summary>
public class FileModifyWatch
{
    private static readonly FieldLogger log = FieldLogger.Guarded("FileModifyWatch");

    private readonly List<FileSystemWatcher> watchers = [];

    /// <param name="path">The directory.</param>
    /// <param name="filter">The files in it, such as *.txt.</param>
    /// <param name="handler">Gets the full path of a file that was written to.</param>
    public void Watch(string path, string filter, FileChangeCallback handler)
    {
        var watcher = new FileSystemWatcher();
        try
        {
            watcher.Path = Path.GetFullPath(path);
            watcher.Filter = filter;
            watcher.NotifyFilter = NotifyFilters.LastWrite;
            watcher.Changed += (_, change) => Handle(handler, change.FullPath);
            watcher.EnableRaisingEvents = true;
        }
        catch
        {
            watcher.Dispose();
            throw;
        }

        watchers.Add(watcher);
    }

    public void Stop()
    {
        foreach (FileSystemWatcher watcher in watchers)
        {
            watcher.Dispose();
        }

        watchers.Clear();
    }

    private static void Handle(FileChangeCallback handler, string fullpath)
    {
        try
        {
            handler(fullpath);
        }
        catch (Exception e)
        {
            log.Warn().With("file", fullpath).With(e).Log("file watch exception");
        }
    }
}
