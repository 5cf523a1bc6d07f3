using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Rendering;
using Render.Pipeline;

namespace Render.Tests.Pipeline;

/// <summary>The rules of records and utilities that a desktop's own frames don't reach.</summary>
public sealed class RecordTests
{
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
        TextureHandle screen = graph.Import(null, default);
        TextureHandle texture = graph.CreateTexture(new GraphTextureDescription(new RenderTextureDescriptor(1, 1)));
        var data = new CameraData { cameraType = kind, targetTexture = hasTargetTexture ? new RenderTexture(1, 1) : null };
        GraphicsFacts.TextureOriginIsTop = originIsTop;
        try
        {
            Assert.Equal(isFlippedOnScreen, data.IsRenderTargetProjectionMatrixFlipped(screen));
            Assert.Equal(isFlippedInTexture, data.IsRenderTargetProjectionMatrixFlipped(texture));
            Assert.Equal(isFlippedInTexture, data.IsRenderTargetProjectionMatrixFlipped(default, texture));
        }
        finally
        {
            GraphicsFacts.TextureOriginIsTop = false;
        }
    }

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
        RenderCommand blit = stage.Rendering.Context.Commands.Single(c => c.Name == "_BlitScaleBias");
        Assert.Equal(new Vector4(1, scale, 0, bias), blit.Vector);
    }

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
            graph.EndFrame();
        }
        Assert.Equal(0, graph.TextureCount);
        Assert.False(first[0].IsAlive());
    }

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
        Assert.Equal(("Overlay", "Base", "Base"), (((CameraRenderType)1).GetName(), ((CameraRenderType)7).GetName(), ((CameraRenderType)(-1)).GetName()));
    }
}
