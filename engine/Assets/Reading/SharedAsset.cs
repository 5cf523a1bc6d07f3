namespace Engine.Assets;

/// <summary>
/// A reference-counted asset: one file, read once as one type. It and the assets that it refers to live until its last holder releases it.
/// </summary>
internal sealed class SharedAsset
{
    private static readonly Dictionary<(Type Kind, string Place, bool IsPackagedOnly), SharedAsset> s_Live = [];

    private readonly AssetSource m_Source;
    private TaskCompletionSource<EngineObject>? m_Reading;
    private EngineObject? m_Asset;
    private int m_Holders;

    private SharedAsset(AssetSource source, bool isPackagedOnly)
    {
        m_Source = source;
        Named = new AssetHolder(isPackagedOnly);
    }

    /// <summary>Holds the assets that this one names.</summary>
    public AssetHolder Named { get; }

    public bool IsReading => m_Reading is { Task.IsCompleted: false };

    // The cache key. Resources.Load bypasses the catalogs, so the names inside a file may resolve to other assets for it: a
    // file that can refer to other assets is cached separately for the two ways of loading.
    private (Type, string, bool) Id => (m_Source.Reader.Kind, m_Source.Place, Named.IsPackagedOnly && m_Source.Reader.MayNameOthers);

    public static SharedAsset Of(AssetSource source, bool isPackagedOnly)
    {
        var fresh = new SharedAsset(source, isPackagedOnly);
        return s_Live.TryGetValue(fresh.Id, out SharedAsset? live) && live.m_Asset is not { IsDestroyed: true }
            ? live
            : s_Live[fresh.Id] = fresh;
    }

    /// <summary>Ends every asset but those that this holder needs.</summary>
    public static void EndAll(AssetHolder except)
    {
        HashSet<SharedAsset> kept = [];
        Keep(except);
        foreach (SharedAsset shared in s_Live.Values.Except(kept).ToArray())
        {
            shared.End();
        }

        void Keep(AssetHolder holder)
        {
            foreach (SharedAsset held in holder.Held.Where(kept.Add))
            {
                Keep(held.Named);
            }
        }
    }

    public Task<EngineObject> Read()
    {
        if (m_Reading == null)
        {
            m_Reading = new TaskCompletionSource<EngineObject>();
            _ = Run(m_Reading);
        }

        return m_Reading.Task;
    }

    public void Hold() => m_Holders++;

    public void Release()
    {
        // A read in progress isn't cancelled: another caller may ask for the asset before it ends.
        if (--m_Holders == 0 && !IsReading)
        {
            End();
        }
    }

    private async Task Run(TaskCompletionSource<EngineObject> reading)
    {
        try
        {
            m_Asset = await m_Source.Reader.Read(new AssetFile(m_Source, await m_Source.Fetch(), this));
            m_Asset.Name = Path.GetFileName(m_Source.Key[..^m_Source.Reader.Ending.Length]);
        }
        catch (Exception e)
        {
            // Don't cache the failure: the next caller tries again.
            End();
            reading.SetException(e);
            return;
        }

        if (m_Holders == 0)
        {
            End();
        }

        reading.SetResult(m_Asset);
    }

    private void End()
    {
        if (s_Live.GetValueOrDefault(Id) == this)
        {
            s_Live.Remove(Id);
        }

        m_Asset?.Destroy();
        Named.Release();
    }
}
