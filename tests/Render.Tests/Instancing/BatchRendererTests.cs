/*
 * Tests how SkeletonBatchRenderer collects batched SkeletonGpu components into groups, gives them
 * depth-only materials and cleans up after itself. A test normally calls Start, which finishes the
 * renderer's set-up and then shows skeletons of the shared asset. It then changes something, runs
 * a frame on m_Stage and reads Groups, DepthOnlyMaterials or the stage's messages. The set-up has
 * to be finished before skeletons are shown, because one enabled earlier stays out of the groups
 * until it is initialized again. xUnit makes a new instance of the class for each test, so the
 * stage, asset and folder are fresh each time.
 */
using System.IO.Compression;
using System.Security.Cryptography;
using Engine;
using Engine.Assets;
using Engine.Graphics;
using Skeleton.Gpu;

namespace Render.Tests.Instancing;

public sealed class BatchRendererTests : IDisposable
{
    /// <summary>
    /// Field initializers run in the order written, so the stage exists before the asset loads its
    /// shader and before Instance looks for or makes the renderer.
    /// </summary>
    private readonly PipelineStage m_Stage = new();
    private readonly SkeletonGpuDataAsset m_Asset = HandBaked.Asset();
    private readonly SkeletonBatchRenderer m_Renderer = SkeletonBatchRenderer.Instance;
    private readonly string m_Folder = Directory.CreateTempSubdirectory("batches").FullName;

    /// <summary>
    /// The stage is torn down before the folder goes, since a test may have registered a scene or a
    /// bundle that lies in it.
    /// </summary>
    public void Dispose()
    {
        m_Stage.Dispose();
        Directory.Delete(m_Folder, recursive: true);
    }

    [Fact]
    public void OnlySkeletonsEnabledAfterTheSetUpAreGroupedByMeshMaterialAndPriority()
    {
        // Shown before the set-up has run, so it joins no group, and its own renderer stays off as
        // well. Only Initialize with overwrite brings it in further down.
        SkeletonGpu early = m_Asset.Show(isBatched: true);
        SkeletonGpuDataAsset later = HandBaked.Asset();
        Start(0);
        later.Show(isBatched: true);
        SkeletonGpu[] skeletons = Start(4);
        skeletons[0].sortingOrder = 1;
        skeletons[1].animationName = "";
        m_Stage.RunFrame();
        // Of the four skeletons, the first moves to priority 1 and the second has no animation and
        // isn't counted, which leaves two at priority 0. Order() makes the check independent of
        // which of the two groups comes first.
        Assert.Equal([(0, 2), (1, 1)], m_Renderer.Groups.Take(2).Select(group => (group.sortOrder, group.batchCount)).Order());
        Assert.Equal([m_Asset.sharedMesh, m_Asset.sharedMesh, later.sharedMesh], m_Renderer.Groups.Select(group => group.sharedMesh));
        Assert.False(early.meshRenderer!.Enabled);

        early.Initialize(overwrite: true);
        skeletons[0].Owner.DestroyNow();
        skeletons[2].Enabled = false;
        // Adding a disabled skeleton by hand must not count it. The first group holds two again:
        // the fourth skeleton and the early one, which has now joined.
        m_Renderer.AddInstance(skeletons[2]);
        m_Stage.RunFrame();
        Assert.Equal([2, 1], m_Renderer.Groups.Select(group => group.batchCount));
    }

    [Fact]
    public void ASkeletonThatLeavesTheBatchModeIsDrawnByItsOwnRendererAlone()
    {
        SkeletonGpu skeleton = Start(1)[0];
        skeleton.renderingMode = SkeletonGpu.RenderingMode.Instancing;
        skeleton.Initialize(overwrite: true);
        m_Stage.RunFrame();
        Assert.Equal((true, 0), (skeleton.meshRenderer!.Enabled, m_Renderer.Groups.Count));

        // Initialize turns the renderer on only when the skeleton leaves the batch mode. Once it
        // has left, a renderer that the caller switched off stays off.
        skeleton.meshRenderer.Enabled = false;
        skeleton.Initialize(overwrite: true);
        Assert.False(skeleton.meshRenderer.Enabled);
    }

    /// <summary>
    /// A group holds at most 200 skeletons, so 450 with one key make groups of 200, 200 and 50. The
    /// cases put the asking skeleton into the first, second and last of them, and all three must
    /// get depth from a single shared material.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(201)]
    [InlineData(449)]
    public void AKeyGetsDepthWhicheverOfItsSkeletonsAsks(int asking)
    {
        SkeletonGpu skeleton = Start(450)[asking];
        skeleton.forceRenderDepth = true;
        m_Stage.RunFrame();
        Assert.Equal([(200, true), (200, true), (50, true)], m_Renderer.Groups.Select(group => (group.batchCount, group.needDepth)));
        Assert.Equal("shaders/SkeletonDepthOnly_skin", Assert.Single(m_Renderer.DepthOnlyMaterials).Name);

        skeleton.forceRenderDepth = false;
        m_Stage.RunFrame();
        Assert.DoesNotContain(m_Renderer.Groups, group => group.needDepth);
    }

    [Fact]
    public void ADepthMaterialFollowsReloadsAndGoesWithItsOriginOrTheRenderer()
    {
        Start(1)[0].forceRenderDepth = true;
        // A second asset brings a shared material of its own, so there are two depth materials:
        // twins[0] for m_Asset and twins[1] for this one.
        HandBaked.Asset().Show(isBatched: true).forceRenderDepth = true;
        m_Stage.RunFrame();
        Material[] twins = [.. m_Renderer.Groups.Select(group => group.depthOnlyMat!)];
        Assert.True(twins[0].IsKeywordEnabled("_UV_ANIM"));

        // Three zero bytes take the place of Attack, Colors and Uvs, so the reloaded data has no
        // UV animation and the keyword must go off on the depth material that already exists.
        m_Asset.animationDataAsset = new ByteAsset(HandBaked.Bytes(HandBaked.Animations + HandBaked.Poses + "000000"));
        SkeletonGpuData reloaded = m_Asset.GetSkeletonGpuData(realod: true)!;
        m_Stage.RunFrame();
        Assert.Same(reloaded.vertextAnimTexture, twins[0].GetTexture(SkeletonGpuData.ANIM_TEX));
        Assert.False(twins[0].IsKeywordEnabled("_UV_ANIM"));

        m_Asset.Destroy();
        m_Stage.RunFrame();
        Assert.Null(twins[0].GetTexture(SkeletonGpuData.ANIM_TEX));
        // Destroying the asset only took the texture away. The depth material itself goes with the
        // shared material it was made from, and the other one stays until the renderer is
        // disposed.
        m_Asset.sharedMaterial!.Destroy();
        m_Stage.RunFrame();
        Assert.Equal([true, false], twins.Select(twin => twin.IsDestroyed));
        m_Renderer.Dispose();
        m_Stage.RunFrame();
        Assert.True(twins[1].IsDestroyed);
    }

    [Fact]
    public void ASkeletonThatCannotBeDrawnKeepsNoOtherFromIt()
    {
        SkeletonGpu bare = Start(2)[0];
        bare.meshRenderer!.SharedMaterial = null;
        HandBaked.Show(null, isBatched: true).dataAsset = HandBaked.Asset("01");
        // The skeleton with damaged bytes was shown last, so Last() finds it. Adding it directly
        // must not keep the healthy one of the first two from being drawn.
        m_Renderer.AddInstance(m_Stage.Loop.World.FindAll<SkeletonGpu>().Last());
        m_Stage.RunFrame();
        Assert.Contains(m_Stage.Messages, message => message.StartsWith("InvalidDataException", StringComparison.Ordinal));
        Assert.Equal(1, Assert.Single(m_Renderer.Groups).batchCount);

        // The second frame's messages hold the failed batch alone: the missing material is still
        // reported, while the damaged bytes are not reported again.
        m_Stage.RunFrame();
        Assert.Equal(
            [$"SkeletonBatchRenderer: Batch failed, model=model, dataAsset=hand#{m_Asset.InstanceId}, sharedMesh=shape#"
                + $"{m_Asset.sharedMesh!.InstanceId}, sharedMaterial=<null>, meshRenderer=model#{bare.meshRenderer.InstanceId}"],
            m_Stage.Messages);
        Assert.Equal(new BatchGroupKey(m_Asset.sharedMesh, null, 0), new BatchGroupKey(bare));
        Assert.Equal("SkeletonBatchRenderer: sharedMaterial is null, hand", m_Stage.Messages[^1]);
    }

    [Fact]
    public void OverlappingSetUpsShareOneLoadAndAFailedOneMayBeTriedAgain()
    {
        string address = m_Renderer.depthShaderAddress;
        m_Renderer.depthShaderAddress = "shaders/Nothing";
        // Start runs the loop until the set-up task ends and then rethrows its exception, so the
        // failed load surfaces here.
        Assert.Contains("shaders/Nothing", Assert.Throws<InvalidOperationException>(() => Start(0)).Message);

        m_Renderer.depthShaderAddress = address;
        PutIntoABundle($"{address}.glsl");
        Task first = m_Renderer.Initilize();
        Assert.False(first.IsCompleted);
        Assert.Same(first, m_Renderer.Initilize());
        Start(1)[0].forceRenderDepth = true;
        m_Stage.RunFrame();
        Shader shader = Assert.Single(m_Renderer.DepthOnlyMaterials).Shader;
        // The renderer owns the shader it loaded: destroying its object destroys the shader too,
        // and no further set-up is accepted.
        m_Renderer.Owner.DestroyNow();
        Assert.True(shader.IsDestroyed);
        Assert.Throws<ObjectDisposedException>(() => Start(0));
    }

    [Fact]
    public void TheRendererOutlivesAChangeOfScene()
    {
        SkeletonGpu old = Start(1)[0];
        WholeFile.Write(Path.Combine(m_Folder, "scenes", "next.json"), "{}"u8);
        Resources.AddFolder(m_Folder);
        m_Stage.Loop.Finish(m_Stage.Loop.World.LoadScene("next"));
        // Shown without another Start: the finished set-up still holds in the new scene, and only
        // the old scene's skeleton is gone from the groups.
        m_Asset.Show(isBatched: true);
        m_Stage.RunFrame();
        Assert.True(old.IsDestroyed);
        Assert.Equal(1, Assert.Single(m_Renderer.Groups).batchCount);
    }

    [Fact]
    public void LeavingMakesNoRendererButAskingFindsOrMakesOne()
    {
        SkeletonGpu skeleton = Start(1)[0];
        Assert.Equal("(singleton) SkeletonBatchRenderer", m_Renderer.Name);
        m_Renderer.Owner.DestroyNow();
        skeleton.Enabled = false;
        // Searched for directly, because reading Instance here would itself make a renderer and
        // hide the result.
        Assert.Empty(m_Stage.Loop.World.FindAll<SkeletonBatchRenderer>());

        Assert.Same(new SceneObject("own").AddComponent<SkeletonBatchRenderer>(), SkeletonBatchRenderer.Instance);
    }

    [Fact]
    public void FramesWithFadesAndEventsAllocateNothing()
    {
        SkeletonGpu[] skeletons = [.. Start(250), m_Asset.Show()];
        skeletons[0].forceRenderDepth = true;
        skeletons[0].animationSate!.Event += (_, _) => { };
        // The first run lets caches, buffers and compiled code settle; only the second is
        // measured. The name changes twice in every 30 frames, so both runs contain the same
        // switches.
        Play();
        long before = GC.GetAllocatedBytesForCurrentThread();
        Play();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void Play()
        {
            for (int frame = 0; frame < 60; frame++)
            {
                foreach (SkeletonGpu skeleton in skeletons)
                {
                    skeleton.animationName = frame % 30 < 20 ? "walk" : "hit";
                }

                m_Stage.Loop.RunFrame(0.1f);
            }
        }
    }

    // A packaged file is loaded at once; one in a bundle takes at least a frame.
    private void PutIntoABundle(string key)
    {
        string path = Path.Combine(m_Folder, "bundle");
        // The block has to close before the bytes are read, because a zip archive writes its
        // directory when it is disposed. Otherwise the length and hash would describe an
        // unfinished file.
        using (ZipArchive archive = ZipFile.Open(path, ZipArchiveMode.Create))
        {
            archive.CreateEntryFromFile(Resources.FindFile(key)!, key);
        }

        byte[] bytes = File.ReadAllBytes(path);
        var bundle = new CatalogFile.Bundle(path, bytes.Length, Convert.ToHexStringLower(SHA256.HashData(bytes)));
        var catalog = new CatalogFile("test", new() { ["bundle"] = bundle }, new() { [key] = ["bundle"] });
        AssetCatalogs.AddLocator(new CatalogLocator(catalog, b => b.Path));
    }

    /// <summary>
    /// Finishes the set-up, or passes at once if that is done already, and then shows the given
    /// number of batched skeletons, which all share m_Asset and so one key. Zero only runs the
    /// set-up.
    /// </summary>
    private SkeletonGpu[] Start(int count)
    {
        m_Stage.Loop.Finish(m_Renderer.Initilize());
        return [.. Enumerable.Range(0, count).Select(_ => m_Asset.Show(isBatched: true))];
    }
}
