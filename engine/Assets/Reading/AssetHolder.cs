namespace Engine.Assets;

/// <summary>Keeps the assets that are loaded through it alive until it is released.</summary>
/// <param name="isPackagedOnly">Bypasses the catalogs, also for the assets that its assets refer to.</param>
internal sealed class AssetHolder(bool isPackagedOnly = false)
{
    private readonly HashSet<SharedAsset> m_Held = [];

    public bool IsPackagedOnly { get; } = isPackagedOnly;

    public bool IsReleased { get; private set; }

    public IEnumerable<SharedAsset> Held => m_Held;

    /// <summary>None when there is no asset of that name.</summary>
    public Task<EngineObject>? Load(Type type, string name) =>
        AssetSource.Find(type, name, IsPackagedOnly) is { } source ? Load(source) : null;

    public async Task<EngineObject> Load(AssetSource source)
    {
        ThrowIfReleased();
        var shared = SharedAsset.Of(source, IsPackagedOnly);
        if (shared.Named.WaitsFor(this))
        {
            throw new FormatException($"\"{source.Key}\" names itself, or something that names it.");
        }

        if (m_Held.Add(shared))
        {
            shared.Hold();
        }

        EngineObject asset = await shared.Read();
        ThrowIfReleased();
        return asset;
    }

    public void Release()
    {
        IsReleased = true;
        SharedAsset[] held = [.. m_Held];
        m_Held.Clear();
        Array.ForEach(held, static h => h.Release());
    }

    private bool WaitsFor(AssetHolder other) => this == other || m_Held.Any(h => h.IsReading && h.Named.WaitsFor(other));

    private void ThrowIfReleased()
    {
        if (IsReleased)
        {
            throw new OperationCanceledException("The asset was released before it was loaded.");
        }
    }
}
