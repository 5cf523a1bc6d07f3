/*
 * Tests a single SkeletonGpu component: the values it gives its renderer, how it starts and
 * switches animations, where it places a bone, and how it behaves when its data is missing or
 * damaged. Most tests show a skeleton of HandBaked's bytes, change its properties, run a frame of
 * a chosen length and compare frame numbers worked out from those bytes. ValuesOf reads back the
 * property block that the skeleton has set on its renderer.
 */
using System.Numerics;
using Engine.Graphics;
using Engine.Rendering;
using Skeleton.Gpu;

namespace Render.Tests.Instancing;

public sealed class SkeletonGpuTests : IDisposable
{
    private readonly PipelineStage m_Stage = new();

    public void Dispose() => m_Stage.Dispose();

    [Fact]
    public void ItsRendererIsToldTheFrameTheFadeAndTheFlipAndKeepsWhatOthersSet()
    {
        SkeletonGpuDataAsset asset = HandBaked.Asset();
        asset.mixDuration = 0.5f;
        SkeletonGpu skeleton = asset.Show("hit");
        // The first frame of "hit" is 31. An index of -1 with a progress of 1 means that there is
        // no fade.
        Assert.Equal([31, -1, 1, 1, 0], ValuesOf(skeleton));

        var own = new PropertyBlock();
        own.SetFloat(ShaderProperty.ToId("Glow"), 9);
        skeleton.meshRenderer!.SetProperties(own);
        (skeleton.timeScale, m_Stage.Loop.Time.Scale) = (0.5f, 2);
        // The two scales cancel out: 0.125 * 2 * 0.5 moves the animation by 0.125 seconds.
        m_Stage.RunFrame(0.125f);
        (skeleton.flipX, skeleton.animationName, skeleton.unscaledTime) = (true, "still", true);
        m_Stage.RunFrame(0.25f);
        // With unscaledTime only the skeleton's own scale counts, so this frame adds 0.25 * 0.5 =
        // 0.125 seconds. The fade is at 0.125 / 0.5 = 0.25. "hit" plays on beneath it to 0.25
        // seconds, which at ten frames a second is 31 + 2.5 = 33.5.
        Assert.Equal([37, 33.5f, 0.25f, -1, 9], ValuesOf(skeleton));
    }

    [Fact]
    public void ANameStartsOnlyWhatIsThereAndNotPlaying()
    {
        SkeletonGpu skeleton = HandBaked.Asset().Show("fly");
        Assert.Equal((true, null), (skeleton.valid, skeleton.animationName));
        Assert.Equal(["Can not find animation info with name:fly"], m_Stage.Messages);

        skeleton.animationName = "hit";
        m_Stage.RunFrame(0.25f);
        // Setting the name that is already playing must not restart it, and "empty" has no frames
        // and so changes nothing. The frame stays at 31 + 2.5, cut to 33.
        skeleton.animationName = "hit";
        skeleton.animationName = "empty";
        Assert.Equal(("hit", 33), (skeleton.animationName, skeleton.GetCurrentFrame()));

        skeleton.animationName = "";
        Assert.Equal((null, 0), (skeleton.animationName, skeleton.GetCurrentFrame()));
    }

    [Fact]
    public void ACloneStartsTheStoredAnimationWithAStateOfItsOwn()
    {
        SkeletonGpu original = HandBaked.Asset().Show("hit");
        m_Stage.RunFrame(0.25f);
        SkeletonGpu clone = original.Owner.Clone().GetComponent<SkeletonGpu>()!;

        // The original has reached frame 33, but the clone begins at 31: it takes over the stored
        // name and loop flag, not the progress. The baked data is shared between them.
        Assert.Equal(("hit", true, 31), (clone.startingAnimation, clone.startingLoop, clone.GetCurrentFrame()));
        Assert.Same(original.skeletonGpuData, clone.skeletonGpuData);
    }

    [Fact]
    public void TheAttackBoneIsPlacedInTheWorld()
    {
        SkeletonGpu skeleton = HandBaked.Asset().Show();
        Assert.Equal((new Vector3(2, 3, 1), 0f), (skeleton.GetBoneWorldScale("attack"), skeleton.GetBoneWorldRot("attack")));

        skeleton.flipX = true;
        skeleton.Transform.Position = new Vector3(100, 0, 0);
        skeleton.Transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.PI / 2);
        // Taking away the position and the quarter turn from (94, -5) leaves (-5, 6), the bone's
        // place in the flipped model. The tolerance allows for rounding in the rotation.
        Assert.Equal(0, Vector3.Distance(new Vector3(94, -5, 0), skeleton.GetBoneWorldPos("attack")), 0.001);
        Assert.Equal(90, skeleton.GetBoneWorldRot("attack"), 0.001);
    }

    /// <summary>
    /// Covers an asset that was never there and one destroyed after use, each with and without
    /// batching. Setters still store their values, and nothing is logged.
    /// </summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void WithoutDataItDoesNothingAndAnswersDefaults(bool hadData, bool isBatched)
    {
        // The set-up is finished first, so that empty groups can only come from the missing data.
        m_Stage.Loop.Finish(SkeletonBatchRenderer.Instance.Initilize());
        SkeletonGpuDataAsset? asset = hadData ? HandBaked.Asset() : null;
        SkeletonGpu skeleton = asset.Show("hit", isBatched);
        asset?.Destroy();

        skeleton.Update(1);
        Assert.Equal((0, default), (skeleton.GetCurrentFrame(), skeleton.GetBoneTransform("attack")));
        m_Stage.RunFrame();
        Assert.False(skeleton.valid);
        Assert.Null(skeleton.GetComponent<MeshFilter>()!.SharedMesh);
        Assert.Empty(SkeletonBatchRenderer.Instance.Groups);
        (skeleton.flipX, skeleton.animationName, skeleton.sortingOrder) = (true, "still", 0);
        Assert.Equal(("still", 0, hadData), (skeleton.animationName, skeleton.sortingOrder, skeleton.material != null));
        Assert.Empty(m_Stage.Messages);

        skeleton.dataAsset = HandBaked.Asset();
        // No overwrite is needed, as nothing valid is there to replace. The name "still", stored
        // while there was no data, now starts at frame 37.
        skeleton.Initialize(overwrite: false);
        Assert.Equal((37, skeleton.dataAsset.sharedMaterial), (skeleton.GetCurrentFrame(), skeleton.material));
    }

    [Fact]
    public void DamagedBytesAreReportedOnceAndOnlyInitializeThrows()
    {
        // Properties swallow the failure and answer with defaults, so the priority of 3 reads back
        // as 0. Several attempts leave one message, and a direct Initialize still throws.
        SkeletonGpu skeleton = HandBaked.Asset("01").Show("hit");
        (skeleton.flipX, skeleton.sortingOrder) = (true, 3);
        Assert.Equal((null, null, 0, false), (skeleton.material, skeleton.meshFilter, skeleton.sortingOrder, skeleton.valid));
        Assert.Throws<InvalidDataException>(() => skeleton.Initialize(overwrite: false));
        Assert.Null(skeleton.meshRenderer);
        Assert.Contains("\"hand\" can't be read", Assert.Single(m_Stage.Messages));

        skeleton.dataAsset = HandBaked.Asset();
        // Reading a property is enough to initialize from the new asset; no call to Initialize is
        // needed.
        Assert.Equal((skeleton.dataAsset.sharedMaterial, 31), (skeleton.material, skeleton.GetCurrentFrame()));
    }

    /// <summary>
    /// The result keeps the order of the names, which the expected arrays rely on. A property that
    /// nobody has set reads as 0, as "Glow" does at first.
    /// </summary>
    private static float[] ValuesOf(SkeletonGpu skeleton)
    {
        var block = new PropertyBlock();
        skeleton.meshRenderer!.GetProperties(block);
        return Array.ConvertAll(
            ["FrameIndex", "PreAnimIndex", "TransitionProgress", "FlipX", "Glow"], name => block.GetFloat(ShaderProperty.ToId(name)));
    }
}
