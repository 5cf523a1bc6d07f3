using System.Diagnostics.CodeAnalysis;
using Engine;
using Engine.Assets;

/// <summary>
/// Answers from the remote catalog where an asset can be had from the network as a whole, and otherwise from the
/// packaged catalogs in their order.
/// </summary>
internal sealed class HotUpdateResourceLocator(IResourceLocator remote, IReadOnlyList<IResourceLocator> packaged) : IResourceLocator
{
    private const int kMaxPinnedLogs = 20;

    private readonly IResourceLocator m_Remote = remote;
    private readonly IReadOnlyList<IResourceLocator> m_Packaged = packaged;
    private int m_PinnedCount;

    public string LocatorId => "HotUpdateResourceLocator";

    public IEnumerable<object> Keys => m_Remote.Keys;

    /// <summary>How many lookups the remote catalog knew but could only answer with a packaged bundle.</summary>
    public int PinnedCount => m_PinnedCount;

    public bool Locate(object key, Type type, [NotNullWhen(true)] out IReadOnlyList<ResourceLocation>? locations)
    {
        if (m_Remote.Locate(key, type, out locations))
        {
            if (locations.Count > 0 && locations.All(IsFullyRemote))
            {
                return true;
            }

            if (++m_PinnedCount <= kMaxPinnedLogs)
            {
                EngineConsole.Warning($"[热更] key 依赖包内 bundle, 未走热更: {key}");
            }
        }

        foreach (IResourceLocator locator in m_Packaged)
        {
            if (locator.Locate(key, type, out locations))
            {
                return true;
            }
        }

        locations = null;
        return false;
    }

    // An asset's own id is only its name within its bundles.
    private static bool IsFullyRemote(ResourceLocation location) =>
        location.Dependencies.Count > 0 ? location.Dependencies.All(d => d.IsRemote) : location.IsRemote;
}
