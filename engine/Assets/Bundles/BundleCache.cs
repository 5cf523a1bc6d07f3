namespace Engine.Assets;

/// <summary>Downloaded bundles, kept in the data folder under their hash.</summary>
internal sealed class BundleCache : IDisposable
{
    private static readonly TimeSpan s_LongestWrite = TimeSpan.FromHours(1);

    private readonly Dictionary<string, Task<Bundle>> m_Open = [];
    private readonly CancellationTokenSource m_Closing = new();

    private static string Folder => Path.Combine(AppFacts.DataFolder, "Bundles");

    /// <summary>Downloads the bundle unless it is there, and checks it.</summary>
    public async Task<Bundle> Open(BundleLocation location)
    {
        if (!m_Open.TryGetValue(location.Sha256, out Task<Bundle>? bundle))
        {
            string folder = Folder;
            m_Open[location.Sha256] = bundle = location.IsRemote
                ? Task.Run(() => Fetch(location, folder, m_Closing.Token))
                : Task.Run(() => Bundle.Open(location.InternalId, location));
        }

        try
        {
            return await bundle;
        }
        catch
        {
            // Don't cache the failure: the next caller tries again.
            if (m_Open.GetValueOrDefault(location.Sha256) == bundle)
            {
                m_Open.Remove(location.Sha256);
            }

            throw;
        }
    }

    /// <summary>Deletes every kept bundle but these; false when one of them can't be deleted.</summary>
    public Task<bool> Clean(IEnumerable<BundleLocation> except)
    {
        HashSet<string> kept = [.. except.Select(b => b.Sha256)];
        string folder = Folder;
        return Task.Run(() =>
        {
            bool isClean = true;
            if (Directory.Exists(folder))
            {
                foreach (string file in Directory.GetFiles(folder).Where(f => !kept.Contains(Path.GetFileName(f)) && !IsBeingWritten(f)))
                {
                    isClean &= Delete(file);
                }
            }

            return isClean;
        });
    }

    /// <summary>Cancels the downloads, and waits until they have deleted their partial files.</summary>
    public void Dispose()
    {
        m_Closing.Cancel();
        foreach (Task<Bundle> bundle in m_Open.Values)
        {
            // WaitAny doesn't throw: a failure is reported to the callers of Open.
            Task.WaitAny(bundle);
            if (bundle.IsCompletedSuccessfully)
            {
                bundle.Result.Dispose();
            }
        }
    }

    private static async Task<Bundle> Fetch(BundleLocation location, string folder, CancellationToken closing)
    {
        string file = Path.Combine(folder, location.Sha256);
        if (File.Exists(file))
        {
            try
            {
                return Bundle.Open(file, location);
            }
            catch (Exception e) when (e is UnsafeContentException or IOException or UnauthorizedAccessException)
            {
                EngineConsole.Warning($"The kept copy of {location.InternalId} can't be used and is downloaded again: {e.Message}");
            }
        }

        try
        {
            using var kept = new WholeFile(folder);
            await BundleDownload.Into(kept.Content, location, closing);
            kept.Finish(file);
            return new Bundle(Bundle.OpenFile(file));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineConsole.Warning($"{location.InternalId} can't be kept for the next start: {e.Message}");
        }

        // If the disk is full or failing, download into memory so that the game still runs.
        var memory = new MemoryStream((int)Math.Min(location.Size, Array.MaxLength));
        await BundleDownload.Into(memory, location, closing);
        return new Bundle(memory);
    }

    // Another running copy of the app may be about to finish it.
    private static bool IsBeingWritten(string file) =>
        WholeFile.IsPartial(file) && DateTime.UtcNow - File.GetLastWriteTimeUtc(file) < s_LongestWrite;

    private static bool Delete(string file)
    {
        try
        {
            File.Delete(file);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineConsole.Warning($"The cache keeps a file that is no longer needed: {e.Message}");
            return false;
        }
    }
}
