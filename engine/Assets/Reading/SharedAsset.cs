namespace Engine.Assets;

/// <summary>A file read as one kind: once, however many ask. It lives, and holds what it names, until its last holder lets go.</summary>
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

    // Names lead elsewhere for one who passes the catalogs by, so a file that may hold some is another asset for them.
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
        // A reading goes on to its end: somebody may ask again before that.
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
            // The next one who asks may have more luck.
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
