/*
 * Compares pictures of baked skeletons, drawn singly or in batches, with pictures of the same
 * skeleton posed by SkeletonAnimation. Bake runs the baker on the test skeleton and loads the
 * result, Posed makes the reference picture, and Picture runs one frame and reads the camera's
 * texture back. Pictures are compared pixel by pixel with a small tolerance. Whatever a picture
 * shows stays in the scene, so objects must be destroyed before the next picture that shouldn't
 * have them.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Skeletons;
using Skeleton.Gpu;

namespace Render.Tests.Instancing;

public sealed class BakedPictureTests : IDisposable
{
    private const int Side = 256;

    private readonly PipelineStage m_Stage = new(hasWindow: true);
    private readonly Dancer m_Dancer = new();
    private readonly Camera m_Camera;

    public BakedPictureTests()
    {
        m_Camera = m_Stage.AddCamera("camera");
        m_Camera.Transform.Position = new Vector3(0, 0, -5);
        m_Camera.BackgroundColor = Color.Black;
        m_Camera.TargetTexture = new RenderTexture(new RenderTextureDescriptor(Side, Side) { DepthFormat = DepthFormat.Depth24Stencil8 });
        // Batched skeletons go through this one shared instance, so its start-up is finished
        // before a test shows any.
        m_Stage.Loop.Finish(SkeletonBatchRenderer.Instance.Initilize());
    }

    public void Dispose()
    {
        m_Stage.Dispose();
        m_Dancer.Dispose();
    }

    [Theory]
    [InlineData("vertex", false)]
    [InlineData("vertex", true)]
    [InlineData("bone", false)]
    [InlineData("bone", true)]
    public void ABakedSkeletonLooksLikeTheOnePosedOnTheProcessor(string mode, bool isBatched)
    {
        SkeletonGpuDataAsset asset = Bake("--mode", mode);
        // Without a fade, the picture depends on the chosen animation and time alone.
        asset.mixDuration = 0;

        // Between frames; some just before and after a picture, an attachment or the order changes.
        foreach ((string animation, float time, bool flip) in new[]
        {
            ("walk", 0.12f, false), ("walk", 0.75f, true), ("cast", 0.19f, false), ("cast", 0.295f, false), ("cast", 0.305f, true),
            ("cast", 0.395f, false), ("cast", 0.45f, false), ("cast", 0.61f, false), ("cast", 0.95f, false),
        })
        {
            byte[] expected = Posed(animation, time, flip);
            SkeletonGpu skeleton = asset.Show(animation, isBatched);
            (skeleton.flipX, skeleton.forceRenderDepth) = (flip, flip);
            AssertAlike(expected, Picture(time));
            skeleton.Owner.DestroyNow();
        }
    }

    [Theory]
    [InlineData("vertex", true, 0.05f, "middle")]
    [InlineData("bone", false, 0.05f, "middle")]
    [InlineData("vertex", false, 0.3f, "right")]
    public void ACrossFadeLiesBetweenThePosesAndNeverBeyond(string mode, bool isBatched, float time, string pose)
    {
        // Halfway through, the blend of "left" and "right" must match the pose "middle". After 0.3
        // seconds it must be exactly "right", although the fade share can run above one.
        byte[] expected = Posed(pose, 0);
        SkeletonGpu skeleton = Bake("--mode", mode).Show("left", isBatched);
        skeleton.forceRenderDepth = true;
        // "left" has to be shown for a frame first; an animation replaced before its first update
        // would leave nothing to fade from.
        m_Stage.RunFrame();
        skeleton.animationName = "right";

        AssertAlike(expected, Picture(time));
    }

    [Fact]
    public void ARendererThatIsToldNothingShowsTheFirstFrame()
    {
        byte[] expected = Posed("walk", 0);
        SkeletonGpuData data = Bake().GetSkeletonGpuData()!;
        // The filter comes with the renderer, so it can be fetched without being added. No
        // SkeletonGpu sets a frame here, and the shader must fall back to frame 0, the start of
        // "walk".
        MeshRenderer renderer = new SceneObject("bare").AddComponent<MeshRenderer>();
        (renderer.SharedMaterial, renderer.GetComponent<MeshFilter>()!.SharedMesh) = (data.sharedMaterial, data.sharedMesh);

        AssertAlike(expected, Picture(0));
    }

    [Fact]
    public void WithDepthTheNearerCoversTheFartherButForItsHoles()
    {
        SkeletonGpuDataAsset asset = Bake();
        SkeletonGpu[] far = [asset.Show("left"), asset.Show("middle")];
        // Only "left" moves back. Drawn singly, the two are sorted by distance, which makes this
        // the reference picture.
        far[0].Transform.Position = Vector3.UnitZ;
        byte[] sorted = Picture(0);
        Array.ForEach(far, skeleton => skeleton.Owner.DestroyNow());

        SkeletonGpu near = asset.Show("middle", isBatched: true);
        asset.Show("left", isBatched: true).Transform.Position = Vector3.UnitZ;
        // In a batch the distance doesn't sort them, so without depth at least 1000 pixels must
        // differ. This proves that the check after it can fail.
        Assert.InRange(CountUnlike(sorted, Picture(0)), 1000, int.MaxValue);
        near.forceRenderDepth = true;

        // Only the soft edges and the fire, which hide nothing, still come in the wrong order.
        Assert.InRange(CountUnlike(sorted, Picture(0)), 0, 500);
    }

    [Theory]
    [InlineData(1, 0)]
    [InlineData(0, 1)]
    public void TheBatchWithTheHigherSortOrderIsDrawnOnTop(int ofLeft, int ofMiddle)
    {
        SkeletonGpuDataAsset asset = Bake();
        // Both skeletons stand in the same place, so the sort order alone decides, and the single
        // renderers give the reference.
        Assert.InRange(CountUnlike(Both(isBatched: false), Both(isBatched: true)), 0, 30);

        byte[] Both(bool isBatched)
        {
            SkeletonGpu[] skeletons = [asset.Show("left", isBatched), asset.Show("middle", isBatched)];
            (skeletons[0].sortingOrder, skeletons[1].sortingOrder) = (ofLeft, ofMiddle);
            byte[] picture = Picture(0);
            Array.ForEach(skeletons, skeleton => skeleton.Owner.DestroyNow());
            return picture;
        }
    }

    [Fact]
    public void All450SkeletonsOfOneKeyAreDrawnForCamerasThatSeeLayerFive()
    {
        SkeletonGpuDataAsset asset = Bake();
        // The centres of a grid of 25 by 18 cells, between 0 and 1. The first is (0.02, 0.028),
        // which is pixel (5, 7) of 256 and position (-0.96, -0.94) in the scene.
        Vector2[] places = [.. Enumerable.Range(0, 450).Select(i => new Vector2(((i % 25) + 0.5f) / 25, ((i / 25) + 0.5f) / 18))];
        foreach (Vector2 place in places)
        {
            Transform transform = asset.Show(isBatched: true).Transform;
            (transform.Position, transform.LocalScale) = (new Vector3((place * 2) - Vector2.One, 0), new Vector3(0.05f));
        }

        DeviceCounters before = m_Stage.Device.Counters;
        byte[] picture = Picture(0);
        // One key still takes three draws, but together they must hold each skeleton once.
        Assert.Equal((3, 450), (m_Stage.Device.Counters.Draws - before.Draws, m_Stage.Device.Counters.Instances - before.Instances));
        Assert.All(places, place => Assert.NotEqual(0, picture[((((int)(place.Y * Side) * Side) + (int)(place.X * Side)) * 4) + 2]));

        m_Camera.CullingMask = ~(1 << 5);
        // A new array is all zeros, like the black background, so this asks for an empty picture.
        Assert.Equal(0, CountUnlike(new byte[picture.Length], Picture(0)));
    }

    /// <summary>
    /// A pixel counts once if any of its first three channels differs by more than 6; the fourth is
    /// ignored.
    /// </summary>
    private static int CountUnlike(byte[] a, byte[] b) =>
        Enumerable.Range(0, Side * Side).Count(i => Enumerable.Range(i * 4, 3).Any(at => Math.Abs(a[at] - b[at]) > 6));

    // Edges may fall to either side of a pixel.
    private static void AssertAlike(byte[] expected, byte[] actual)
    {
        // Guards against two empty pictures passing as alike: the reference must cover between
        // 8000 and 30000 of the 65536 pixels.
        Assert.InRange(CountUnlike(new byte[expected.Length], expected), 8000, 30000);
        Assert.InRange(CountUnlike(expected, actual), 0, 30);
    }

    private SkeletonGpuDataAsset Bake(params string[] options)
    {
        Assert.Equal((0, ""), m_Dancer.Bake(options));
        return Resources.Load<SkeletonGpuDataAsset>("dancer.baked")!;
    }

    private byte[] Posed(string animation, float time, bool flip = false)
    {
        SkeletonAnimation posed = new SceneObject("posed").AddComponent<SkeletonAnimation>();
        posed.Data = Resources.Load<SkeletonData>("dancer");
        posed.Play(animation);
        // The mirror image is made by a negative x scale, independent of the flipX under test.
        posed.Transform.LocalScale = new Vector3(flip ? -1 : 1, 1, 1);
        byte[] picture = Picture(time);
        posed.Owner.DestroyNow();
        return picture;
    }

    private byte[] Picture(float secondsLater)
    {
        // The time is counted from the previous frame, so an object shown just before starts at
        // zero and is drawn at this age.
        m_Stage.RunFrame(secondsLater);
        Assert.Empty(m_Stage.Messages);
        return m_Stage.Device.ReadPixels(m_Camera.TargetTexture);
    }
}
