/*
 * Tests the camera loop of the 2D render pipeline by running whole frames on a PipelineStage and
 * comparing two records of them. Events lists the frame's start and end, with a plus for each
 * camera begun and a minus for each one ended. Passes turns the recorded BeginSample commands into
 * one entry of pass names per camera. Both records, like the stage's messages, cover the latest
 * frame only, so a test that runs several frames checks between them.
 */
using Engine;
using Engine.Graphics;
using Engine.Rendering;
using Render.Pipeline;

namespace Render.Tests.Pipeline;

/// <summary>Which cameras are drawn, in what order and with which passes, read from what was recorded.</summary>
public sealed class CameraLoopTests
{
    /// <summary>
    /// The passes of a camera that starts a picture. An overlay that clears depth has the same
    /// list.
    /// </summary>
    private const string Frame = "InitFrame, Clear Targets, Render Depth Only, Render Opaque, Render Transparent";
    /// <summary>
    /// The passes of a camera that draws over what is already there, so nothing may be cleared.
    /// </summary>
    private const string NoClear = "InitFrame, Render Depth Only, Render Opaque, Render Transparent";

    /// <summary>
    /// The stack's letters: o an overlay, c one that clears depth, i an inactive one, u one that can see nothing, b a base
    /// camera, n one without the component.
    /// </summary>
    [Theory]
    [InlineData(CameraKind.Game, null, "", "frame, end", "")]
    [InlineData(CameraKind.Game, CameraRenderType.Overlay, "", "frame, end", "")]
    [InlineData(CameraKind.Game, CameraRenderType.Base, "", "frame, +main, -main, end", $"main: {Frame}")]
    [InlineData(CameraKind.Preview, null, "", "frame, +main, -main, end", $"main: {Frame}")]
    [InlineData(CameraKind.SceneView, CameraRenderType.Base, "", "frame, +main, -main, end", $"main: {Frame}, Final Blit")]
    [InlineData(CameraKind.Game, CameraRenderType.Base, "o", "frame, +main, -main, +0o, -0o, end",
        $"main: {Frame}; 0o: {NoClear}, Final Blit")]
    [InlineData(CameraKind.Game, CameraRenderType.Base, "ioo", "frame, +main, -main, +1o, -1o, +2o, -2o, end",
        $"main: {Frame}; 1o: {NoClear}; 2o: {NoClear}, Final Blit")]
    [InlineData(CameraKind.Game, CameraRenderType.Base, "oi", "frame, +main, -main, +0o, -0o, end",
        $"main: {Frame}; 0o: {NoClear}, Final Blit")]
    [InlineData(CameraKind.Game, CameraRenderType.Base, "co", "frame, +main, -main, +0c, -0c, +1o, -1o, end",
        $"main: {Frame}; 0c: {Frame}; 1o: {NoClear}, Final Blit")]
    [InlineData(CameraKind.Game, CameraRenderType.Base, "ii", "frame, +main, -main, end", $"main: {Frame}")]
    [InlineData(CameraKind.Game, CameraRenderType.Base, "ou", "frame, +main, -main, +0o, -0o, +1u, -1u, end",
        $"main: {Frame}; 0o: {NoClear}; main: {NoClear}, Final Blit")]
    [InlineData(CameraKind.Game, CameraRenderType.Base, "u", "frame, +main, -main, +0u, -0u, end",
        $"main: {Frame}; main: {NoClear}, Final Blit")]
    [InlineData(CameraKind.Game, CameraRenderType.Base, "nbo", "frame, +main, -main, +2o, -2o, end",
        $"main: {Frame}; 2o: {NoClear}, Final Blit")]
    public void DrawsCamerasByKindComponentAndStack(CameraKind kind, CameraRenderType? type, string stack, string events, string passes)
    {
        using var stage = new PipelineStage();
        Camera main = stage.AddCamera("main", type);
        main.Kind = kind;
        // Cases whose main camera is an overlay or lacks the component have an empty stack, so the
        // loop never asks them for the stack they don't have.
        for (int i = 0; i < stack.Length; i++)
        {
            CameraRenderType? entryType = stack[i] switch { 'b' => CameraRenderType.Base, 'n' => null, _ => CameraRenderType.Overlay };
            // The name joins the position in the stack with the letter, so "1o" in the expected
            // text is the second entry, an overlay.
            Camera entry = stage.AddCamera($"{i}{stack[i]}", entryType);
            main.GetSimple2DCameraAdditionalData()!.cameraStack!.Add(entry);
            entry.Enabled = stack[i] != 'i';
            // A default rectangle has no area, which is how a camera comes to see nothing.
            entry.Viewport = stack[i] == 'u' ? default : entry.Viewport;
            if (stack[i] == 'c')
            {
                entry.GetSimple2DCameraAdditionalData()!.clearDepth = true;
            }

            if (stack[i] == 'b')
            {
                // Beyond the frame's own cameras: drawn as part of the stack or not at all.
                entry.Enabled = false;
            }
        }

        stage.RunFrame();

        // In "ou" the last entry is begun and ended but records no passes. The picture still has
        // to reach the screen, so main is recorded a second time, without clearing, and ends with
        // the Final Blit. In "oi" the inactive entry is passed over and the overlay before it does
        // the blit. With no active overlay a game camera has no blit at all.
        Assert.Equal(events, string.Join(", ", stage.Events));
        Assert.Equal(passes, Passes(stage));
    }

    [Fact]
    public void FaultyStacksAreReported()
    {
        using var stage = new PipelineStage();
        Camera main = stage.AddCamera("main");
        Simple2DCameraAdditionalData data = main.GetSimple2DCameraAdditionalData()!;
        Camera wrong = stage.AddCamera("wrong");
        data.cameraStack!.AddRange(
            [stage.AddCamera("a", CameraRenderType.Overlay), wrong, stage.AddCamera("b", CameraRenderType.Overlay), null]);
        // The destroyed camera and the null entry together make the two that the message counts.
        data.cameraStack[0]!.Owner.DestroyNow();

        stage.RunFrame();
        string unsupported =
            "Stack can only contain Overlay cameras. The camera: wrong has a type Base that is not supported. Will skip rendering.";
        Assert.Equal(["main: 2 camera overlays no longer exists and will be removed from the camera stack.", unsupported], stage.Messages);
        // The dead entries were removed in the first frame and aren't mentioned again. The camera
        // of the wrong type stays in the stack and is reported in each frame.
        stage.RunFrame();
        Assert.Equal([unsupported], stage.Messages);

        data.cameraStack.Remove(wrong);
        // With "wrong" taken out, "b" is the only entry left; its loss also checks the singular
        // wording.
        data.cameraStack[0]!.Owner.DestroyNow();
        stage.RunFrame();
        Assert.Equal(["main: 1 camera overlay no longer exists and will be removed from the camera stack."], stage.Messages);

        // Cleared by hand, because no frame runs between here and the check. Merely reading the
        // stack of an overlay logs the message and gives null.
        stage.Messages.Clear();
        data.renderType = CameraRenderType.Overlay;
        Assert.Null(data.cameraStack);
        Assert.Equal(["main: This camera is of Overlay type. Only Base cameras can have a camera stack."], stage.Messages);
    }

    [Fact]
    public void ACameraHasOneRecordAndANewAssetShadersOfItsOwn()
    {
        using var stage = new PipelineStage();
        // AddCamera has already added the component, so a second one on the same object is
        // refused.
        Assert.Throws<InvalidOperationException>(stage.AddCamera("main").Owner.AddComponent<Simple2DCameraAdditionalData>);

        var created = Simple2DRPAsset.Create();
        Assert.Same(Simple2DRP.asset!.shaders.blitPS, created.shaders.blitPS);
        // The new asset starts with the same shader but holds it in an object of its own, so
        // clearing it here must leave the active asset's shader in place.
        created.shaders.blitPS = null;
        Assert.NotNull(Simple2DRP.asset.shaders.blitPS);
    }

    [Fact]
    public void BaseCameraThatSeesNothingTakesItsStackWithIt()
    {
        using var stage = new PipelineStage();
        Camera main = stage.AddCamera("main");
        main.GetSimple2DCameraAdditionalData()!.cameraStack!.Add(stage.AddCamera("overlay", CameraRenderType.Overlay));
        // A width of zero is enough, whatever the height. The base camera is still begun and
        // ended, but it records nothing and its overlay isn't even begun.
        main.Viewport = new Rect(0, 0, 0, 1);

        stage.RunFrame();

        Assert.Equal(["frame", "+main", "-main", "end"], stage.Events);
        Assert.Equal("", Passes(stage));
    }

    [Fact]
    public void DepthsAreComparedAsWholeNumbers()
    {
        using var stage = new PipelineStage();
        // Cut to whole numbers, 0.6 and 0.4 are both 0, so "b" and "c" tie and keep the order in
        // which they were added, although 0.6 is the greater. Rounding would instead make "b"
        // equal to "d", which was added before it.
        foreach ((string name, float depth) in new[] { ("d", 1f), ("b", 0.6f), ("c", 0.4f), ("a", -1.5f) })
        {
            stage.AddCamera(name, depth: depth);
        }

        stage.RunFrame();

        Assert.Equal(["frame", "+a", "-a", "+b", "-b", "+c", "-c", "+d", "-d", "end"], stage.Events);
    }

    [Fact]
    public void HandlersMayEditTheStackThatIsBeingDrawn()
    {
        using var stage = new PipelineStage();
        Camera main = stage.AddCamera("main");
        List<Camera?> stack = main.GetSimple2DCameraAdditionalData()!.cameraStack!;
        stack.AddRange([stage.AddCamera("a", CameraRenderType.Overlay), stage.AddCamera("b", CameraRenderType.Overlay)]);
        // Kept in a variable because the handler empties the stack before it destroys this camera.
        Camera last = stack[1]!;
        // Runs as soon as main begins. "a" is drawn even though the stack is now empty, so the
        // loop can't be reading the live list, while the destroyed "b" is left out. As "b" would
        // have done the blit, main is recorded again to do it.
        stage.Rendering.Events.CameraBegins += _ =>
        {
            stack.Clear();
            last.Owner.DestroyNow();
        };

        stage.RunFrame();

        // The picture is still finished, and not wiped.
        Assert.Equal(["frame", "+main", "-main", "+a", "-a", "end"], stage.Events);
        Assert.Equal($"main: {Frame}; a: {NoClear}; main: {NoClear}, Final Blit", Passes(stage));
    }

    [Fact]
    public void ThrowingCameraLeavesTheNextFrameRight()
    {
        using var stage = new PipelineStage();
        Camera main = stage.AddCamera("main");
        // Counted before the frame, so the later check shows that the failed camera gave back its
        // command buffers, whatever else is lent out.
        int lent = CommandBuffer.LentCount;
        Action<RenderTexture?, CommandBuffer> fault = (_, _) => throw new InvalidOperationException("broken capture");
        main.AddCapture(fault);

        stage.RunFrame();
        // The exception skips the end of this camera but not the end of the frame.
        Assert.Equal(["frame", "+main", "end"], stage.Events);
        Assert.Contains("broken capture", Assert.Single(stage.Messages));
        Assert.Equal(lent, CommandBuffer.LentCount);

        // Removal needs the same delegate that was added, hence the variable.
        main.RemoveCapture(fault);
        stage.RunFrame();
        Assert.Equal(["frame", "+main", "-main", "end"], stage.Events);
        Assert.Equal($"main: {Frame}", Passes(stage));
    }

    [Fact]
    public void CaptureMayBeForOnePictureOnly()
    {
        using var stage = new PipelineStage();
        Camera main = stage.AddCamera("main");
        var calls = new List<string>();
        main.AddCapture(Once);
        main.AddCapture((_, _) => calls.Add("always"));

        stage.RunFrame();
        stage.RunFrame();

        Assert.Equal(["once", "always", "always"], calls);

        // Removes itself while the captures are being called, which must not make the loop skip
        // the one after it. Each use of the name Once creates a delegate, but those with the same
        // method and target are equal, so the removal finds it.
        void Once(RenderTexture? picture, CommandBuffer commands)
        {
            calls.Add("once");
            main.RemoveCapture(Once);
        }
    }

    [Fact]
    public void AnOldPipelineTakesNothingFromTheNewOne()
    {
        using var stage = new PipelineStage();
        Camera main = stage.AddCamera("main");
        main.GetSimple2DCameraAdditionalData()!.cameraStack!.Add(stage.AddCamera("overlay", CameraRenderType.Overlay));
        // A second pipeline from the same asset, disposed between two frames. The overlay makes
        // the frame need its Final Blit, so anything the disposed pipeline took away from it would
        // show up in the passes or the messages.
        RenderPipeline old = GraphicsSettings.PipelineAsset!.CreatePipeline();
        stage.RunFrame();

        old.Dispose();
        stage.RunFrame();

        Assert.Empty(stage.Messages);
        Assert.EndsWith("Final Blit", Passes(stage));
    }

    /// <summary>The passes of each camera, by the samples around them.</summary>
    private static string Passes(PipelineStage stage)
    {
        const string Camera = "Simple2DRP.RenderSingleCamera: ";
        var cameras = new List<string>();
        // Only the beginnings of samples matter: a camera's own sample opens an entry, and each
        // later one belongs to the latest entry. The same camera can therefore appear twice, as
        // main does when it closes the picture.
        foreach (RenderCommand command in stage.Rendering.Context.Commands.Where(c => c.Kind == RenderCommandKind.BeginSample))
        {
            if (command.Name.StartsWith(Camera, StringComparison.Ordinal))
            {
                cameras.Add($"{command.Name[Camera.Length..]}: ");
            }
            else
            {
                // An entry that still ends in ": " has no pass yet and gets no comma, so "main: "
                // becomes "main: InitFrame" and then "main: InitFrame, Clear Targets". This relies
                // on a camera's sample coming before any pass; with an empty list the index would
                // throw.
                cameras[^1] += (cameras[^1].EndsWith(": ", StringComparison.Ordinal) ? "" : ", ") + command.Name;
            }
        }

        return string.Join("; ", cameras);
    }
}
