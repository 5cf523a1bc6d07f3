using Engine.Net;

namespace Engine.Assets;

/// <summary>Downloaded bundles, kept in the data folder under their hash.</summary>
internal sealed class BundleCache : IDisposable
{
    // A download that is slower than this has stopped.
    private const int MinBytesPerSecond = 16 << 10;
    private const int AnswerSeconds = 15;

    private static readonly TimeSpan s_LongestWrite = TimeSpan.FromHours(1);

    private readonly Dictionary<string, Task<Bundle>> m_Open = [];

    private static string Folder => Path.Combine(AppFacts.DataFolder, "Bundles");

    /// <summary>Downloads the bundle unless it is there, and checks it.</summary>
    public async Task<Bundle> Open(BundleLocation location)
    {
        if (!m_Open.TryGetValue(location.Sha256, out Task<Bundle>? bundle))
        {
            m_Open[location.Sha256] = bundle = location.IsRemote
                ? Fetch(location)
                : Task.Run(() => Bundle.Open(location.InternalId, location));
        }

        try
        {
            return await bundle;
        }
        catch
        {
            // The next one who asks may have more luck.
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

    public void Dispose()
    {
        foreach (Task<Bundle> bundle in m_Open.Values.Where(b => b.IsCompletedSuccessfully))
        {
            bundle.Result.Dispose();
        }
    }

    private static async Task<Bundle> Fetch(BundleLocation location)
    {
        string file = Path.Combine(Folder, location.Sha256);
        if (File.Exists(file))
        {
            try
            {
                return await Task.Run(() => Bundle.Open(file, location));
            }
            catch (Exception e) when (e is UnsafeContentException or IOException or UnauthorizedAccessException)
            {
                EngineConsole.Warning($"The kept copy of {location.InternalId} can't be used and is downloaded again: {e.Message}");
            }
        }

        using var request = WebRequest.Get(SafeAddress.Check(location.InternalId).AbsoluteUri);
        request.MaxResponseBytes = (int)Math.Min(location.Size, Array.MaxLength);
        request.TimeoutSeconds = AnswerSeconds + (request.MaxResponseBytes / MinBytesPerSecond);
        await request.Send().Task;
        if (request.Outcome != WebRequestOutcome.Success)
        {
            throw new IOException($"{location.InternalId}: {request.Error}");
        }

        byte[] data = request.Data;
        return await Task.Run(() => Keep(file, data, location));
    }

    // A full or failing disk only costs a download at the next start.
    private static Bundle Keep(string file, byte[] data, BundleLocation location)
    {
        Bundle downloaded = Bundle.Open(new MemoryStream(data), location);
        try
        {
            WholeFile.Write(file, data);
            Bundle kept = Bundle.Open(file, location);
            downloaded.Dispose();
            return kept;
        }
        catch (Exception e) when (e is UnsafeContentException or IOException or UnauthorizedAccessException)
        {
            EngineConsole.Warning($"{location.InternalId} can't be kept for the next start: {e.Message}");
            return downloaded;
        }
    }

    // Another running copy of the app may be about to finish it.
    private static bool IsBeingWritten(string file) => WholeFile.IsPartial(file) && DateTime.UtcNow - File.GetLastWriteTimeUtc(file) < s_LongestWrite;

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
