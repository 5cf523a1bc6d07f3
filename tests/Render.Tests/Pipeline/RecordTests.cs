/*
 * Calls the render graph, the camera's flip rule, the drawing settings, the error drawing, the
 * gizmo pass and the format query directly, or looks at what a frame leaves behind. Where a
 * pipeline is needed, a PipelineStage runs the frame, and the test then reads the commands
 * recorded in its context or the pixels of its window. Other tests build a RenderGraph or a
 * RenderingData by hand. The flags in GraphicsFacts and the console event are static and outlive a
 * test, so a test that changes them puts them back.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Rendering;
using Render.Pipeline;
using Render.Pipeline.Passes;

namespace Render.Tests.Pipeline;

/// <summary>The rules of records and utilities that a desktop's own frames don't reach.</summary>
public sealed class RecordTests
{
    /// <summary>
    /// In these cases a texture of the graph is flipped whenever the device counts from the top,
    /// but the screen only if the camera is also a preview or has a target texture. A game camera
    /// without a target therefore gives false for the screen and true for the texture.
    /// </summary>
    [Theory]
    [InlineData(false, CameraKind.Preview, true, false, false)]
    [InlineData(true, CameraKind.Game, false, false, true)]
    [InlineData(true, CameraKind.Game, true, true, true)]
    [InlineData(true, CameraKind.Preview, false, true, true)]
    public void PicturesAreUpsideDownOnlyWhereTexturesCountFromTheTop(
        bool originIsTop, CameraKind kind, bool hasTargetTexture, bool isFlippedOnScreen, bool isFlippedInTexture)
    {
        using var graph = new RenderGraph("test");
        graph.Begin(default);
        // A null import stands for the screen, while CreateTexture gives a handle to a texture of
        // the graph. The camera has to tell them apart by handle, as nothing is executed here.
        TextureHandle screen = graph.Import(null, default);
        TextureHandle texture = graph.CreateTexture(new GraphTextureDescription(new RenderTextureDescriptor(1, 1)));
        var data = new CameraData { cameraType = kind, targetTexture = hasTargetTexture ? new RenderTexture(1, 1) : null };
        GraphicsFacts.TextureOriginIsTop = originIsTop;
        try
        {
            Assert.Equal(isFlippedOnScreen, data.IsRenderTargetProjectionMatrixFlipped(screen));
            Assert.Equal(isFlippedInTexture, data.IsRenderTargetProjectionMatrixFlipped(texture));
            // With a default first handle the second one decides, so the answer must equal that
            // for the texture.
            Assert.Equal(isFlippedInTexture, data.IsRenderTargetProjectionMatrixFlipped(default, texture));
        }
        finally
        {
            GraphicsFacts.TextureOriginIsTop = false;
        }
    }

    /// <summary>
    /// The blit maps v to v * scale + bias: with -1 and 1, v = 0 reads at 1 and v = 1 reads at 0,
    /// which turns the picture. A camera with a target texture keeps 1 and 0 even where the device
    /// counts from the top.
    /// </summary>
    [Theory]
    [InlineData(false, false, 1, 0)]
    [InlineData(true, false, -1, 1)]
    [InlineData(true, true, 1, 0)]
    public void FinalBlitTurnsThePictureForTheScreenAlone(bool originIsTop, bool hasTargetTexture, float scale, float bias)
    {
        using var stage = new PipelineStage();
        Camera main = stage.AddCamera("main");
        main.TargetTexture = hasTargetTexture ? new RenderTexture(8, 8) : null;
        main.GetSimple2DCameraAdditionalData()!.cameraStack!.Add(stage.AddCamera("overlay", CameraRenderType.Overlay));
        GraphicsFacts.TextureOriginIsTop = originIsTop;
        try
        {
            stage.RunFrame();
        }
        finally
        {
            GraphicsFacts.TextureOriginIsTop = false;
        }

        // Single fails on none as well as on two, so base and overlay together must end in exactly
        // one such blit.
        RenderCommand blit = stage.Rendering.Context.Commands.Single(c => c.Name == "_BlitScaleBias");
        Assert.Equal(new Vector4(1, scale, 0, bias), blit.Vector);
    }

    /// <summary>
    /// Two requests with the same descriptor must not share a texture within one recording, yet the
    /// next recording has to get the same two back in the same order.
    /// </summary>
    [Fact]
    public void GraphGivesTwoTexturesInOneRecordingAndTheSameOnesInTheNext()
    {
        using var graph = new RenderGraph("test");
        var descriptor = new RenderTextureDescriptor(4, 4);
        RenderTexture?[] Record()
        {
            graph.Begin(default);
            TextureHandle a = RenderingUtils.ReAllocateIfNeeded(graph, ref descriptor);
            TextureHandle b = RenderingUtils.ReAllocateIfNeeded(graph, ref descriptor);
            RenderTexture?[] textures = [graph.Resolve(a), graph.Resolve(b)];
            // Abandon ends the recording without executing it. Its handles stop resolving, while
            // the textures stay with the graph for the next Begin.
            graph.Abandon();
            Assert.Throws<InvalidOperationException>(() => graph.Resolve(a));
            return textures;
        }

        RenderTexture?[] first = Record();
        Assert.NotSame(first[0], first[1]);
        Assert.Equal(first, Record());

        // What no camera asks for any more goes.
        for (int i = 0; i < 10; i++)
        {
            // Ten frames without a request must be enough for the graph to destroy the textures,
            // not just to forget them.
            graph.EndFrame();
        }

        Assert.Equal(0, graph.TextureCount);
        Assert.False(first[0].IsAlive());
    }

    /// <summary>
    /// An empty tag list is no failure: it gives one message and the pipeline's own tag instead.
    /// Instancing is off in the settings for this preview camera, but on in the render list
    /// parameters made from the same data.
    /// </summary>
    [Fact]
    public void DrawingSettingsFallBackToThePipelinesTag()
    {
        var messages = new List<string>();
        void Note(ConsoleMessage message) => messages.Add(message.Text);
        var data = new RenderingData { cameraData = { cameraType = CameraKind.Preview } };
        EngineConsole.Written += Note;
        DrawingSettings settings = RenderingUtils.CreateDrawingSettings([], ref data, SortingCriteria.None);
        EngineConsole.Written -= Note;

        Assert.Equal(["ShaderTagId list is invalid. DrawingSettings is created with default pipeline ShaderTagId"], messages);
        Assert.Equal("Simple2DPipeline", Assert.Single(settings.Tags).Name);
        Assert.False(settings.UsesInstancing);
        Assert.True(RenderingUtils.CreateRenderListParams([], RenderQueueRange.All, SortingCriteria.None, ref data).Drawing.UsesInstancing);
        // Values beyond the enum, on either side, are named Base.
        Assert.Equal(
            ("Overlay", "Base", "Base"),
            (((CameraRenderType)1).GetName(), ((CameraRenderType)7).GetName(), ((CameraRenderType)(-1)).GetName()));
    }

    /// <summary>
    /// The pipeline's own frame leaves this material out, so the place stays black until
    /// RenderObjectsWithError paints it red and blue. The square covers x from -2 to 0 of the
    /// visible -2 to 2: 0.25 lies on it, 0.75 beside it.
    /// </summary>
    [Fact]
    public void ThingsOfOtherPipelinesCanBeMarked()
    {
        using var stage = new PipelineStage(hasWindow: true);
        Camera main = stage.AddCamera("main");
        var foreign = new Material(Shader.FromGlsl("foreign", "#pragma pass Vertex\n"));
        stage.AddSquare(default, new Rect(-2, -1, 2, 2), 5, material: foreign);
        stage.RunFrame();
        Assert.Equal(".", stage.ColorAt(0.25f, 0.5f));

        RenderContext context = stage.Rendering.Context;
        Assert.True(main.TryGetCullingParameters(out CullingParameters parameters));
        CullingResults seen = context.Cull(parameters);
        RenderingUtils.RenderObjectsWithError(context, ref seen, main, new FilteringSettings(RenderQueueRange.All), SortingCriteria.None);
        // The frame is already over, so this extra drawing needs its own Submit before the pixels
        // are read.
        context.Submit();
        Assert.Equal(("rb", "."), (stage.ColorAt(0.25f, 0.5f), stage.ColorAt(0.75f, 0.5f)));
    }

    /// <summary>
    /// The sample, target and viewport have to reach the context before the gizmos do; otherwise
    /// these would be drawn into whatever target was set earlier.
    /// </summary>
    [Fact]
    public void GizmosComeAfterWhatTheBufferHoldsBack()
    {
        using var stage = new PipelineStage();
        Camera main = stage.AddCamera("main");
        stage.RunFrame();
        var commands = CommandBuffer.Take();
        using var graph = new RenderGraph("gizmos");
        graph.Begin(new RenderGraphParameters("gizmos", stage.Rendering.Context, commands));
        TextureHandle screen = graph.Import(null, main.PixelRect);
        var data = new RenderingData { cameraData = { camera = main }, commandBuffer = commands };
        GizmosPass.BuildPass(graph, screen, screen, GizmoSubset.AfterImageEffects, ref data);
        // The stage's frame has left commands in the context, so only those after this count
        // belong to the pass.
        int before = stage.Rendering.Context.Commands.Count;

        graph.Execute();

        Assert.Equal(
            [RenderCommandKind.BeginSample, RenderCommandKind.SetTarget, RenderCommandKind.SetViewport, RenderCommandKind.DrawGizmos],
            stage.Rendering.Context.Commands.Skip(before).Select(command => command.Kind));
        CommandBuffer.Return(commands);
    }

    /// <summary>
    /// The answer for a format outlives the device that gave it: RgbaHalf is still known when the
    /// stage is gone, while RgbaByte would need a device and throws. That last check holds only as
    /// long as nothing in the same process has asked for RgbaByte before.
    /// </summary>
    [Fact]
    public void DeviceIsAskedOnceForEachFormat()
    {
        using (new PipelineStage(hasWindow: true))
        {
            Assert.True(RenderingUtils.SupportsRenderTextureFormat(TextureFormat.RgbaHalf));
            Assert.False(RenderingUtils.SupportsRenderTextureFormat(TextureFormat.Astc4x4));
        }

        Assert.True(RenderingUtils.SupportsRenderTextureFormat(TextureFormat.RgbaHalf));
        Assert.Throws<InvalidOperationException>(() => RenderingUtils.SupportsRenderTextureFormat(TextureFormat.RgbaByte));
    }
}
