/*
 * Reduces a mesh, a material and a priority to three integers that compare by value, so that
 * skeletons with equal keys can share a draw.
 */
using Engine;
using Engine.Graphics;
using Engine.Rendering;
using Skeleton.Gpu;

/// <summary>What skeletons must share to be drawn together.</summary>
public readonly record struct BatchGroupKey
{
    public readonly int meshID;
    public readonly int mateiralID;
    public readonly int sortOrder;

    public BatchGroupKey(Mesh? sharedMesh, Material? sharedMaterial, int rendererPriority)
    {
        meshID = sharedMesh.IsAlive() ? sharedMesh.InstanceId : 0;
        mateiralID = sharedMaterial.IsAlive() ? sharedMaterial.InstanceId : 0;
        sortOrder = rendererPriority;
    }

    public BatchGroupKey(SkeletonGpu? skeletonGpu)
    {
        if (!skeletonGpu.IsAlive())
        {
            // Leaves the three fields zero, which is also the key of no mesh, no material and
            // priority 0.
            return;
        }

        MeshRenderer? renderer = skeletonGpu.meshRenderer;
        this = new BatchGroupKey(skeletonGpu.skeletonGpuData?.sharedMesh, renderer?.SharedMaterial, renderer?.Priority ?? 0);
        if (meshID == 0)
        {
            EngineConsole.Error("SkeletonBatchRenderer: sharedMesh is null, " + skeletonGpu.dataAsset?.Name);
        }

        if (mateiralID == 0)
        {
            EngineConsole.Error("SkeletonBatchRenderer: sharedMaterial is null, " + skeletonGpu.dataAsset?.Name);
        }
    }

    /// <summary>
    /// Equal ids cancel out, as in 7 ^ 7 ^ 2 = 2, but such collisions only cost time: the record's
    /// equality still compares the three fields.
    /// </summary>
    public override int GetHashCode() => meshID ^ mateiralID ^ sortOrder;
}
