/*
 * Gathers what one instanced draw needs in parallel arrays, where the same index belongs to the
 * same skeleton in each. SkeletonBatchRenderer takes a group from its pool, sets the mesh,
 * material and sort order, and calls Add for each skeleton. BuildRenderParams then turns the group
 * into settings for the colour or the depth draw, and Reset readies it for reuse.
 */
using System.Numerics;
using Engine.Graphics;
using Engine.Rendering;
using Skeleton.Gpu;

/// <summary>The skeletons of one draw. Array entries from <see cref="batchCount"/> on are leftovers of earlier frames.</summary>
public sealed class SkeletonBatchGroupData
{
    private const int Layer = 5;

    // So large that no camera culls it: the true bounds would cost more than they save.
    private static readonly Bounds s_Everywhere = new(Vector3.Zero, new Vector3(500_000));

    public readonly Matrix4x4[] worldMatrices = new Matrix4x4[SkeletonBatchRenderer.kMaxBatchCount];
    public readonly float[] frameIndex = new float[SkeletonBatchRenderer.kMaxBatchCount];
    public readonly float[] preAnimIndex = new float[SkeletonBatchRenderer.kMaxBatchCount];
    public readonly float[] transitionProgress = new float[SkeletonBatchRenderer.kMaxBatchCount];
    public readonly float[] flipX = new float[SkeletonBatchRenderer.kMaxBatchCount];
    public Mesh? sharedMesh;
    public Material? material;
    public Material? depthOnlyMat;
    public int batchCount;

    private PropertyBlock? m_matBlock;

    public bool needDepth { get; set; }

    public int sortOrder { get; set; }

    /// <summary>Filled from the arrays whenever it is read.</summary>
    public PropertyBlock materialPropertyBlock
    {
        get
        {
            m_matBlock ??= new PropertyBlock();
            m_matBlock.Clear();
            m_matBlock.SetFloatArray(SkeletonShader.FrameIndex, frameIndex);
            m_matBlock.SetFloatArray(SkeletonShader.PreAnimIndex, preAnimIndex);
            m_matBlock.SetFloatArray(SkeletonShader.TransitionProgress, transitionProgress);
            m_matBlock.SetFloatArray(SkeletonShader.FlipX, flipX);
            return m_matBlock;
        }

        set => m_matBlock = value;
    }

    /// <summary>
    /// The depth variant needs depthOnlyMat to be set. Both variants carry the same property block,
    /// which each call clears and refills.
    /// </summary>
    public void BuildRenderParams(out InstancedDrawSettings renderParams, bool depthOnly = false) =>
        renderParams = new InstancedDrawSettings((depthOnly ? depthOnlyMat : material)!)
        {
            Layer = Layer,
            Priority = sortOrder,
            WorldBounds = s_Everywhere,
            Properties = materialPropertyBlock,
        };

    public void Reset()
    {
        // The arrays keep their contents, since later calls of Add overwrite them from index 0.
        batchCount = 0;
        sharedMesh = null;
        material = depthOnlyMat = null;
        needDepth = false;
        sortOrder = 0;
    }

    internal void Add(SkeletonGpu skeleton, TrackEntry entry)
    {
        // Room isn't checked here: with 200 skeletons in the group, the next write throws, so the
        // caller must start another group first.
        int i = batchCount++;
        worldMatrices[i] = skeleton.Transform.LocalToWorld;
        frameIndex[i] = entry.curFrame;
        (preAnimIndex[i], transitionProgress[i]) = entry.Mix;
        flipX[i] = skeleton.FlipSign;
        // One skeleton that asks for depth turns it on for the whole group.
        needDepth |= skeleton.forceRenderDepth;
    }
}
