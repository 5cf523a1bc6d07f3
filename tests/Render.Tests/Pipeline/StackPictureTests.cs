/*
 * Runs whole frames in a real window and judges them by single pixels. Each test places cameras
 * and coloured squares on layers, so that a pixel's colour tells which camera drew there and what
 * it covered. Colours are read with ColorAt, whose y counts upwards: 0.25 is in the lower half,
 * 0.75 in the upper. AddOverlay puts further cameras on a base camera's stack in the order of the
 * calls.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Rendering;
using Render.Pipeline;

namespace Render.Tests.Pipeline;

/// <summary>What is seen in the end.</summary>
public sealed class StackPictureTests
{
    private static readonly Color32 s_Red = new(255, 0, 0);
    private static readonly Color32 s_Green = new(0, 255, 0);
    private static readonly Color32 s_Blue = new(0, 0, 255);

    /// <summary>
    /// These are layer numbers, not masks: a culling mask takes 1 &lt;&lt; Game = 2 or 1 &lt;&lt;
    /// Front = 4. Squares added without a layer are on 0, which neither mask shows.
    /// </summary>
    private const int Game = 1;
    private const int Front = 2;

    /// <summary>
    /// Both squares cover the lower left quarter, red at distance 2 and green at 5. With shared
    /// depth the nearer red stays there although green is drawn later; with cleared depth green
    /// wins. The other three quarters check that each camera has drawn at all and that clearing
    /// depth leaves the colours alone.
    /// </summary>
    [Theory]
    [InlineData(false, "r")]
    [InlineData(true, "g")]
    public void OverlaySharesDepthUnlessItClearsIt(bool clearsDepth, string expected)
    {
        using var stage = new PipelineStage(hasWindow: true);
        // The near left half hides the overlay's farther square, unless depth starts anew.
        Camera world = stage.AddCamera("world");
        world.CullingMask = 1 << Game;
        stage.AddSquare(s_Red, new Rect(-2, -1, 2, 2), distance: 2, Game);
        Camera overlay = AddOverlay(stage, world, "overlay");
        overlay.GetSimple2DCameraAdditionalData()!.clearDepth = clearsDepth;
        stage.AddSquare(s_Green, new Rect(-2, -1, 4, 1), distance: 5, Front);

        stage.RunFrame();

        Assert.Equal(expected, stage.ColorAt(0.25f, 0.25f));
        Assert.Equal("r", stage.ColorAt(0.25f, 0.75f));
        Assert.Equal("g", stage.ColorAt(0.75f, 0.25f));
        Assert.Equal(".", stage.ColorAt(0.75f, 0.75f));
    }

    /// <summary>The fault comes before the frame, or when the named camera begins.</summary>
    [Theory]
    [InlineData("inactive", null)]
    [InlineData("inactive", "world")]
    [InlineData("inactive", "last")]
    [InlineData("uncullable", null)]
    [InlineData("uncullable", "first")]
    [InlineData("uncullable", "last")]
    [InlineData("destroyed", null)]
    [InlineData("destroyed", "last")]
    public void StackIsShownThoughItsLastOverlayCannotDraw(string fault, string? when)
    {
        using var stage = new PipelineStage(hasWindow: true);
        Camera world = stage.AddCamera("world");
        world.CullingMask = 1 << Game;
        stage.AddSquare(s_Red, new Rect(-2, 0, 4, 1), distance: 2, Game);
        AddOverlay(stage, world, "first");
        stage.AddSquare(s_Green, new Rect(-2, -1, 4, 1), distance: 2, Front);
        Camera last = AddOverlay(stage, world, "last");
        // Layer 0 holds only the blue square, which is nearest and covers everything. If the last
        // overlay did draw, both pixels would be blue.
        last.CullingMask = 1;
        stage.AddSquare(s_Blue, new Rect(-2, -1, 4, 2), distance: 1);
        // The handler breaks the overlay in the middle of the frame, when the named camera begins;
        // the direct call with null does it beforehand. Only the one whose argument equals the
        // test's moment has an effect, as the switch gets null otherwise and matches no case.
        stage.Rendering.Events.CameraBegins += camera => Break(camera.Name);
        Break(null);

        stage.RunFrame();

        Assert.Equal(("r", "g"), (stage.ColorAt(0.5f, 0.75f), stage.ColorAt(0.5f, 0.25f)));

        void Break(string? now)
        {
            switch (now == when ? fault : null)
            {
                case "inactive":
                    last.Owner.SetActive(false);
                    break;
                case "uncullable":
                    // Near is 0 here, so Far becomes 0 as well and no depth is left to see.
                    last.Far = last.Near;
                    break;
                case "destroyed":
                    last.Owner.DestroyNow();
                    break;
            }
        }
    }

    /// <summary>
    /// Each base camera only clears its half, as its mask is 0, and green can come only from the
    /// overlays. The second camera must not wipe out the first one's half, whether the picture goes
    /// to the window with a stack or without.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TwoHalfScreenCamerasBothSurvive(bool withOverlays)
    {
        using var stage = new PipelineStage(hasWindow: true);
        (string, float, Color)[] halves = [("left", 0, new Color(1, 0, 0)), ("right", 0.5f, new Color(0, 0, 1))];
        foreach ((string name, float x, Color background) in halves)
        {
            Camera camera = stage.AddCamera(name);
            camera.Viewport = new Rect(x, 0, 0.5f, 1);
            camera.BackgroundColor = background;
            camera.CullingMask = 0;
            if (withOverlays)
            {
                AddOverlay(stage, camera, $"{name} overlay");
            }
        }

        // Seen by both overlays in the lower half of their viewports. The pixels checked lie in
        // the middle column of each half.
        stage.AddSquare(s_Green, new Rect(-1, -1, 2, 1), distance: 2, Front);

        stage.RunFrame();

        string below = withOverlays ? "g" : "r";
        Assert.Equal(("r", "b"), (stage.ColorAt(0.25f, 0.75f), stage.ColorAt(0.75f, 0.75f)));
        Assert.Equal((below, withOverlays ? "g" : "b"), (stage.ColorAt(0.25f, 0.25f), stage.ColorAt(0.75f, 0.25f)));
    }

    /// <summary>
    /// The painter's depth of -1 puts it before the world camera at 0, so the board is filled
    /// before it is shown within the same frame.
    /// </summary>
    [Fact]
    public void CameraDrawsIntoATextureThatAnotherCameraShows()
    {
        using var stage = new PipelineStage(hasWindow: true);
        var board = new RenderTexture(16, 16) { FilterMode = FilterMode.Point };
        Camera painter = stage.AddCamera("painter", depth: -1);
        painter.TargetTexture = board;
        painter.CullingMask = 1 << Front;
        stage.AddSquare(s_Blue, new Rect(-1, -1, 2, 1), distance: 2, Front);

        Camera world = stage.AddCamera("world");
        world.CullingMask = 1 << Game;
        var material = new Material(Resources.Load<Shader>("shaders/Opaque")!) { Texture = board };
        MeshRenderer square = stage.AddSquare(new Color32(255, 255, 255), new Rect(-2, -1, 4, 2), distance: 2, Game, material);
        // AddSquare gives no texture coordinates. These follow its order of vertices: lower left,
        // lower right, upper left, upper right.
        square.GetComponent<MeshFilter>()!.SharedMesh!.SetTexCoords(0, [new(0, 0), new(1, 0), new(0, 1), new(1, 1)]);

        stage.RunFrame();

        // Upright: the lower half of the texture is the lower half of the board.
        Assert.Equal(("b", "."), (stage.ColorAt(0.5f, 0.25f, board), stage.ColorAt(0.5f, 0.75f, board)));
        Assert.Equal(("b", "."), (stage.ColorAt(0.5f, 0.25f), stage.ColorAt(0.5f, 0.75f)));
    }

    /// <summary>
    /// The base camera sees nothing, so green in the photo proves that the overlay had drawn by the
    /// time of the capture. The capture belongs to the whole stack and is called once, not once for
    /// each camera.
    /// </summary>
    [Fact]
    public void CaptureSeesTheFinishedPictureBeforeItIsShown()
    {
        using var stage = new PipelineStage(hasWindow: true);
        Camera world = stage.AddCamera("world");
        world.CullingMask = 0;
        AddOverlay(stage, world, "overlay");
        stage.AddSquare(s_Green, new Rect(-2, -1, 4, 2), distance: 2, Front);
        var photo = new RenderTexture(PipelineStage.Width, PipelineStage.Height);
        int calls = 0;
        world.AddCapture((source, commands) =>
        {
            calls++;
            commands.CopyTexture(source, photo);
        });

        stage.RunFrame();

        Assert.Equal(1, calls);
        Assert.Equal("g", stage.ColorAt(0.5f, 0.5f, photo));
        Assert.Equal("g", stage.ColorAt(0.5f, 0.5f));
    }

    [Fact]
    public void ThingsMayBeShownAndMovedForOneCameraAlone()
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("left").Viewport = new Rect(0, 0, 0.5f, 1);
        stage.AddCamera("right").Viewport = new Rect(0.5f, 0, 0.5f, 1);
        MeshRenderer square = stage.AddSquare(s_Green, new Rect(-1, -1, 2, 1), distance: 20);
        square.Enabled = false;
        // The square starts disabled and at distance 20, beyond the far plane at 10. It can appear
        // on the right only if the pipeline raises this event before it culls for that camera, and
        // must be gone again for any camera with another name.
        stage.Rendering.Events.CameraBegins += camera =>
        {
            square.Enabled = camera.Name == "right";
            square.Transform.Position = new Vector3(0, 0, 5);
        };

        stage.RunFrame();

        Assert.Equal((".", "g"), (stage.ColorAt(0.25f, 0.25f), stage.ColorAt(0.75f, 0.25f)));
    }

    private static Camera AddOverlay(PipelineStage stage, Camera baseCamera, string name)
    {
        Camera overlay = stage.AddCamera(name, CameraRenderType.Overlay);
        overlay.CullingMask = 1 << Front;
        // The base camera needs its additional data for this, which AddCamera adds by default.
        baseCamera.GetSimple2DCameraAdditionalData()!.cameraStack!.Add(overlay);
        return overlay;
    }
}
