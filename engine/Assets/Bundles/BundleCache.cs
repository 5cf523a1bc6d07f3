using Engine.Net;

namespace Engine.Assets;

/// <summary>Downloaded bundles, kept in the data folder under their hash.</summary>
internal sealed class BundleCache : IDisposable
{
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

    /// <summary>Deletes every kept bundle but these.</summary>
    public Task<bool> Clean(IEnumerable<BundleLocation> except)
    {
        HashSet<string> kept = [.. except.Select(b => b.Sha256)];
        string folder = Folder;
        return Task.Run(() =>
        {
            if (Directory.Exists(folder))
            {
                foreach (string file in Directory.EnumerateFiles(folder).Where(f => !kept.Contains(Path.GetFileName(f))))
                {
                    File.Delete(file);
                }
            }

            return true;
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
            catch (UnsafeContentException)
            {
                EngineConsole.Warning($"The kept copy of {location.InternalId} is damaged and is downloaded again.");
            }
        }

        using var request = WebRequest.Get(SafeAddress.Check(location.InternalId).AbsoluteUri);
        request.MaxResponseBytes = (int)Math.Min(location.Size, Array.MaxLength);
        await request.Send().Task;
        if (request.Outcome != WebRequestOutcome.Success)
        {
            throw new IOException($"{location.InternalId}: {request.Error}");
        }

        byte[] data = request.Data;
        return await Task.Run(() =>
        {
            WholeFile.Write(file, data);
            try
            {
                return Bundle.Open(file, location);
            }
            catch
            {
                File.Delete(file);
                throw;
            }
        });
    }
}
