using Engine;
using Engine.Assets;
using Engine.Graphics;

namespace Skeleton.Gpu;

/// <summary>A baked skeleton as the baker stores it. It parses its bytes when first asked, and owns what comes of them.</summary>
public sealed class SkeletonGpuDataAsset : ConfigurationAsset
{
    [Stored]
    public Material? sharedMaterial;

    [Stored]
    public Mesh? sharedMesh;

    [Stored]
    public ByteAsset? animationDataAsset;

    [Stored]
    public BoneData[]? bonesData;

    /// <summary>Seconds of a cross-fade between two animations, 0 to 1.</summary>
    [Stored]
    public float mixDuration = TrackEntry.DefaultMixDuration;

    private SkeletonGpuData? m_skeletonGPUAniamtionData;
    private List<SkeletonGpuData>? m_PreviousData;

    /// <param name="realod">Parses anew. The earlier data lives on with the asset, as skeletons may still use it.</param>
    /// <returns>None without baked bytes, and once the asset is destroyed.</returns>
    /// <exception cref="InvalidDataException">The bytes are cut short or damaged.</exception>
    public SkeletonGpuData? GetSkeletonGpuData(bool realod = false)
    {
        if (IsDestroyed || !animationDataAsset.IsAlive())
        {
            return null;
        }

        if (m_skeletonGPUAniamtionData == null || realod)
        {
            var parsed = new SkeletonGpuData(this);
            if (m_skeletonGPUAniamtionData != null)
            {
                (m_PreviousData ??= []).Add(m_skeletonGPUAniamtionData);
            }

            m_skeletonGPUAniamtionData = parsed;
        }

        return m_skeletonGPUAniamtionData;
    }

    /// <summary>Lets go of the bytes. What was parsed stays with the skeletons that have it.</summary>
    public void Clear() => animationDataAsset = null;

    protected override void OnDestroy() => ReleaseGeneratedData();

    private void ReleaseGeneratedData()
    {
        m_skeletonGPUAniamtionData?.DisposeOwnedResources();
        m_skeletonGPUAniamtionData = null;
        m_PreviousData?.ForEach(data => data.DisposeOwnedResources());
        m_PreviousData = null;
    }
}
