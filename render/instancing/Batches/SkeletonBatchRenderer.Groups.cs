/*
 * Sorts the registered skeletons into groups for each frame and draws them. CaculateBatches
 * returns the last frame's groups to the pool, lets Place put each enabled skeleton into the open
 * group of its key, and then settles which groups need a depth material. OnFrame runs
 * RefreshDepthMaterials between this and Render, so that a depth material created while batching
 * has its textures and keywords before it is drawn.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Engine;
using Engine.Graphics;
using Engine.Rendering;
using Skeleton.Gpu;

public sealed partial class SkeletonBatchRenderer
{
    private readonly ObjectPool<SkeletonBatchGroupData> m_BatchGroupPool = new(() => new SkeletonBatchGroupData(), group => group.Reset());

    // For each key the group that is being filled; full ones are only in the list.
    private readonly Dictionary<BatchGroupKey, SkeletonBatchGroupData> m_BatchGroupsMap = [];
    private readonly List<SkeletonBatchGroupData> m_SortedBatchGroups = [];
    private readonly List<SkeletonGpu> m_StaleSkeletons = [];

    internal IReadOnlyList<SkeletonBatchGroupData> Groups => m_SortedBatchGroups;

    /// <summary>
    /// Mesh decides first, then material. Groups that differ only in priority compare as equal, and
    /// the sort may leave them in either order; their priority still reaches the draw through
    /// sortOrder.
    /// </summary>
    private static int CompareBatchGroups(SkeletonBatchGroupData a, SkeletonBatchGroupData b) =>
        (a.sharedMesh!.InstanceId, a.material!.InstanceId).CompareTo((b.sharedMesh!.InstanceId, b.material!.InstanceId));

    private static string DescribeBatchObject(EngineObject? obj) =>
        obj == null ? "<null>" : obj.IsDestroyed ? "<destroyed>" : $"{obj.Name}#{obj.InstanceId}";

    private void CaculateBatches()
    {
        ReturnGroups();
        foreach (SkeletonGpu skeleton in allSkeletons)
        {
            if (skeleton.IsActiveAndEnabled)
            {
                Place(skeleton);
            }
            else
            {
                // A disabled skeleton loses its registration here, so it must go through
                // AddInstance again to be drawn later.
                m_StaleSkeletons.Add(skeleton);
            }
        }

        foreach (SkeletonGpu skeleton in m_StaleSkeletons)
        {
            allSkeletons.Remove(skeleton);
        }

        m_StaleSkeletons.Clear();
        foreach (SkeletonBatchGroupData group in m_SortedBatchGroups)
        {
            // A key's last group has accumulated whether any of the key's skeletons needs depth.
            group.needDepth = m_BatchGroupsMap[new BatchGroupKey(group.sharedMesh, group.material, group.sortOrder)].needDepth;
            group.depthOnlyMat = group.needDepth ? GetOrCreateDepthMaterial(group.material!) : null;
        }

        m_SortedBatchGroups.Sort(CompareBatchGroups);
    }

    private void Place(SkeletonGpu skeleton)
    {
        MeshRenderer? renderer = skeleton.meshRenderer;
        // Without a current animation, or with released data, the skeleton is skipped without a
        // warning but stays registered, so the next frame tries it again.
        if (skeleton.animationSate?.currentEntry is not { } entry || skeleton.skeletonGpuData is { IsDisposed: true })
        {
            return;
        }

        Mesh? mesh = skeleton.skeletonGpuData?.sharedMesh;
        Material? material = renderer.IsAlive() ? renderer.SharedMaterial : null;
        if (!mesh.IsAlive() || !material.IsAlive())
        {
            EngineConsole.Warning($"SkeletonBatchRenderer: Batch failed, model={skeleton.Name}, "
                + $"dataAsset={DescribeBatchObject(skeleton.dataAsset)}, sharedMesh={DescribeBatchObject(mesh)}, "
                + $"sharedMaterial={DescribeBatchObject(material)}, meshRenderer={DescribeBatchObject(renderer)}");
            return;
        }

        var key = new BatchGroupKey(mesh, material, renderer!.Priority);
        // The reference points into the map's own slot, so assigning to it below replaces the
        // key's open group without a second lookup. Nothing may be added to the map while it is in
        // use.
        ref SkeletonBatchGroupData? group = ref CollectionsMarshal.GetValueRefOrAddDefault(m_BatchGroupsMap, key, out _);
        if (group == null || group.batchCount == kMaxBatchCount)
        {
            // Carries the wish for depth from the full group to its successor. With 450 skeletons
            // of one key the groups hold 200, 200 and 50, and a wish in the first reaches the
            // third, from which CaculateBatches hands it to all three.
            bool needDepth = group?.needDepth ?? false;
            group = m_BatchGroupPool.Take();
            (group.sharedMesh, group.material, group.sortOrder, group.needDepth) = (mesh, material, key.sortOrder, needDepth);
            m_SortedBatchGroups.Add(group);
        }

        group.Add(skeleton, entry);
    }

    private void ReturnGroups()
    {
        foreach (SkeletonBatchGroupData group in m_SortedBatchGroups)
        {
            m_BatchGroupPool.Return(group);
        }

        m_SortedBatchGroups.Clear();
        m_BatchGroupsMap.Clear();
    }

    private void Render()
    {
        RenderWorld rendering = World.Rendering;
        foreach (SkeletonBatchGroupData group in m_SortedBatchGroups)
        {
            // Limits the draw to the filled entries; the matrices behind them belong to earlier
            // frames.
            ReadOnlySpan<Matrix4x4> places = group.worldMatrices.AsSpan(0, group.batchCount);
            if (group.needDepth)
            {
                group.BuildRenderParams(out InstancedDrawSettings depth, depthOnly: true);
                rendering.DrawInstanced(depth, group.sharedMesh!, 0, places);
            }

            group.BuildRenderParams(out InstancedDrawSettings color);
            rendering.DrawInstanced(color, group.sharedMesh!, 0, places);
        }
    }
}
