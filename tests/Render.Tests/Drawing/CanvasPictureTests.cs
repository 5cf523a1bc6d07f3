/*
 * Checks where UI canvases are seen, and where they take input, when a screen, a camera, a camera
 * stack or a texture shows them. AddPanel builds a canvas with one button; a test then changes
 * cameras or canvases and compares strings. Picture runs a frame and reads colours at eight
 * places, while Clicks presses the pointer at the same places and notes which button answered
 * through m_Clicked. Both go through Survey, so one expected string can serve for both. The
 * constructor attaches the overlay painting and the end of the device's frame, which the loop
 * needs before the first frame runs.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Input;
using Engine.Rendering;
using Engine.Ui;
using Render.Pipeline;

namespace Render.Tests.Drawing;

/// <summary>UI that cameras draw. Pictures are told by a colour for each quarter of the width, the upper half first.</summary>
public sealed class CanvasPictureTests : IDisposable
{
    private static readonly Color s_Red = new(1, 0, 0);
    private static readonly Color s_Blue = new(0, 0, 1);
    private static readonly Color32 s_Green = new(0, 255, 0);
    private static readonly Rect s_LowerHalf = new(0, 0, 1, 0.5f);
    private static readonly Rect s_RightHalf = new(0.5f, 0, 0.5f, 1);

    private readonly PipelineStage m_Stage = new(hasWindow: true);
    private readonly Camera m_Camera;
    /// <summary>
    /// Written by the buttons' listeners. Clicks sets it to a dot before a press, so a dot that
    /// remains means that no button answered.
    /// </summary>
    private string m_Clicked = "";

    public CanvasPictureTests()
    {
        m_Camera = m_Stage.AddCamera("main");
        m_Stage.Loop.Attach(LoopPhase.OverlayUi, () => m_Stage.Window.Paint(m_Stage.Loop.Ui.Paint));
        m_Stage.Loop.Attach(LoopPhase.Present, m_Stage.Device.EndFrame);
    }

    public void Dispose() => m_Stage.Dispose();

    /// <summary>
    /// The capture is copied while the camera renders. It holds the screen's UI if the pipeline
    /// draws that UI itself, and lacks it if the window paints it in the OverlayUi phase.
    /// </summary>
    [Theory]
    [InlineData(false, ".... ....")]
    [InlineData(true, ".... rrrr")]
    public void ACaptureShowsTheScreensUiOnlyWithItsPass(bool hasPass, string captured)
    {
        GraphicsSettings.PipelineDrawsOverlayUi = hasPass;
        Image panel = AddPanel(null, s_Red, s_LowerHalf);
        var photo = new RenderTexture(PipelineStage.Width, PipelineStage.Height);
        m_Camera.AddCapture((source, commands) => commands.CopyTexture(source, photo));
        Assert.Equal((".... rrrr", captured), (Picture(), Picture(photo)));

        panel.Color = s_Blue;
        Assert.Equal((".... bbbb", captured.Replace('r', 'b')), (Picture(), Picture(photo)));
    }

    [Theory]
    [InlineData("alone")]
    [InlineData("stacked")]
    [InlineData("covered")]
    [InlineData("off")]
    public void WithItsPassTheScreensUiIsStillSeenOnceAndEverywhere(string camera)
    {
        GraphicsSettings.PipelineDrawsOverlayUi = true;
        m_Camera.Viewport = s_RightHalf;
        // Spans x 0.25 to 0.75, across the viewport's edge at 0.5, so a UI that was cut to the
        // camera's viewport would lose the place at 0.375.
        AddPanel(null, s_Blue, new Rect(0.25f, 0.5f, 0.5f, 0.5f));

        // Too faint to count as a colour, unless it is drawn twice.
        AddPanel(null, s_Red.WithAlpha(0.4f), s_LowerHalf);
        Assert.Equal(".bb. ....", Picture());
        switch (camera)
        {
            case "stacked":
                AddOverlayCamera();
                break;
            case "covered":
                m_Stage.AddCamera("without the pass", depth: 1).Kind = CameraKind.VR;
                break;
            case "off":
                m_Camera.Enabled = false;
                break;
        }

        Assert.Equal(".bb. ....", Picture());
        byte[] pixels = m_Stage.Device.ReadPixels();
        // The first row of pixels lies in the lower half. Red at 0.4 over black gives 0.4 * 255 =
        // 102, while a second layer would give 1 - 0.6 * 0.6 = 0.64, about 163.
        Assert.All(Enumerable.Range(0, PipelineStage.Width), x => Assert.InRange(pixels[x * 4], 100, 104));
    }

    [Theory]
    [InlineData("plain", ".... rrrr")]
    [InlineData("perspective", ".... rrrr")]
    [InlineData("carried", ".... rrrr")]
    [InlineData("viewport", ".... ..rr")]
    [InlineData("stacked", ".... ..rr")]
    [InlineData("covered", ".... rr..")]
    [InlineData("off", ".... ....")]
    [InlineData("stack off", ".... ....")]
    [InlineData("other layer", ".... ....")]
    [InlineData("too far", ".... ....")]
    [InlineData("texture", ".... ....")]
    [InlineData("destroyed", ".... rrrr")]
    [InlineData("on the screen", ".... rrrr")]
    public void ACanvasIsSeenAndClickedWhereItsCameraDraws(string change, string expected)
    {
        Canvas canvas = AddPanel(m_Camera, s_Red, s_LowerHalf).Owner.GetComponentInParent<Canvas>()!;
        // The canvas is drawn once in its first state, so the change has to reach something that
        // is already set up.
        m_Stage.RunFrame();
        switch (change)
        {
            case "perspective":
                (m_Camera.IsOrthographic, m_Camera.Near) = (false, 0.1f);
                break;
            case "carried":
                canvas.Transform.SetParent(m_Camera.Transform);
                m_Camera.Transform.LocalScale = new Vector3(3);
                m_Camera.Transform.Rotation = Quaternion.CreateFromYawPitchRoll(1, 2, 3);
                // Moves the camera just before it draws. A placement worked out earlier in the
                // frame would be stale by then, yet the picture has to stay the same.
                m_Stage.Rendering.Events.CameraBegins += camera => camera.Transform.Position += new Vector3(5, 7, -3);
                break;
            case "viewport":
                m_Camera.Viewport = s_RightHalf;
                break;
            // An overlay camera draws into the viewport of the base camera that it is stacked on,
            // and drops out with it: the right half while the base is enabled, nothing once it is
            // off.
            case "stacked" or "stack off":
                (m_Camera.Viewport, m_Camera.Enabled) = (s_RightHalf, change == "stacked");
                canvas.WorldCamera = AddOverlayCamera();
                break;
            case "covered":
                m_Stage.AddCamera("later", depth: 1).Viewport = s_RightHalf;
                break;
            case "off":
                m_Camera.Enabled = false;
                break;
            case "other layer":
                // The mask has a bit for each layer: 2 admits layer 1, while the canvas is on
                // layer 0.
                m_Camera.CullingMask = 2;
                break;
            case "too far":
                canvas.Distance = 11;
                break;
            case "texture":
                m_Camera.TargetTexture = new RenderTexture(PipelineStage.Width, PipelineStage.Height);
                break;
            case "destroyed":
                // A canvas that loses its camera is shown on the screen instead, so it stays
                // visible and clickable over the full width.
                m_Camera.Owner.DestroyNow();
                break;
            case "on the screen":
                canvas.Mode = CanvasMode.Overlay;
                break;
        }

        Assert.Equal((expected, expected), (Picture(), Clicks()));
    }

    [Fact]
    public void ACanvasInATextureFillsItUprightAndFollowsChanges()
    {
        var board = new RenderTexture(16, 40);
        m_Camera.TargetTexture = board;
        Image panel = AddPanel(m_Camera, s_Red, new Rect(0, 0, 0.25f, 0.5f));
        Assert.Equal(".... r...", Picture(board));

        panel.UiTransform.AnchorMax = new Vector2(0.75f, 0.5f);
        Assert.Equal(".... rrr.", Picture(board));

        // What moves to another canvas leaves this one's picture.
        panel.Transform.SetParent(AddPanel(null, s_Blue, s_RightHalf).Transform.Parent, keepWorldPlacement: false);
        // The panel keeps its anchors and covers x 0 to 0.75 of its new canvas, above the blue
        // that starts at 0.5. That leaves blue at the last place of the lower row: rrrb.
        Assert.Equal((".... ....", "..bb rrrb"), (Picture(board), Picture()));
    }

    /// <summary>
    /// The canvas stands at distance 5. In the first quarter a square at 2 hides it, and in the
    /// second it hides a square at 8. In the third a square at 8 still wins, because the overlay
    /// camera draws it later. The last quarter holds the canvas alone.
    /// </summary>
    [Fact]
    public void ACanvasStandsAmongTheThingsOfItsCameraAndBelowThoseOfALaterOne()
    {
        m_Camera.CullingMask = 1;
        AddOverlayCamera().CullingMask = 2;
        AddPanel(m_Camera, s_Red, s_LowerHalf);
        m_Stage.AddSquare(s_Green, new Rect(-2, -1, 1, 2), distance: 2);
        m_Stage.AddSquare(s_Green, new Rect(-1, -1, 1, 2), distance: 8);
        m_Stage.AddSquare(s_Green, new Rect(0, -1, 1, 2), distance: 8, layer: 1);

        Assert.Equal("ggg. grgr", Picture());
    }

    /// <summary>
    /// Each step brings in a rule that outranks the ones before: at equal distance the canvas made
    /// later is on top, then the nearer one, then the higher SortingOrder, then the later camera of
    /// the stack, and finally the screen's overlay, even with order -1.
    /// </summary>
    [Fact]
    public void TheCanvasThatIsSeenOnTopGetsTheClick()
    {
        Canvas red = AddPanel(m_Camera, s_Red, s_LowerHalf).Owner.GetComponentInParent<Canvas>()!;
        Canvas blue = AddPanel(m_Camera, s_Blue, s_RightHalf).Owner.GetComponentInParent<Canvas>()!;
        Check("..bb rrbb");
        red.Distance = 4;
        Check("..bb rrrr");
        blue.SortingOrder = 1;
        Check("..bb rrbb");
        red.WorldCamera = AddOverlayCamera();
        Check("..bb rrrr");
        (blue.Mode, blue.SortingOrder) = (CanvasMode.Overlay, -1);
        Check("..bb rrbb");

        void Check(string expected) => Assert.Equal((expected, expected), (Picture(), Clicks()));
    }

    [Fact]
    public void AHiddenCanvasGivesItsTextureBack()
    {
        // A frame without the canvas creates what the stage needs anyway, so that it isn't counted
        // as the canvas's own.
        Picture();
        int objects = m_Stage.Device.Counters.LiveObjects;
        SceneObject canvas = AddPanel(m_Camera, s_Red, s_LowerHalf).Transform.Parent!.Owner;
        Picture();
        int withPicture = m_Stage.Device.Counters.LiveObjects;
        canvas.SetActive(false);
        Picture();
        Assert.InRange(m_Stage.Device.Counters.LiveObjects, objects, withPicture - 2);

        canvas.SetActive(true);
        Assert.Equal(".... rrrr", Picture());
    }

    /// <summary>
    /// The base cameras take the left and the right half of the screen. Blue covers the left half
    /// of the canvas, so it shows at the first place of each viewport: b.b. in the upper row.
    /// </summary>
    [Fact]
    public void AnOverlayOfTwoStacksDrawsItsCanvasOnceInEach()
    {
        Camera overlay = AddOverlayCamera(), second = m_Stage.AddCamera("second", depth: 1);
        second.GetSimple2DCameraAdditionalData()!.cameraStack!.Add(overlay);
        (m_Camera.Viewport, second.Viewport) = (new Rect(0, 0, 0.5f, 1), s_RightHalf);
        AddPanel(overlay, s_Blue, new Rect(0, 0.5f, 0.5f, 0.5f));
        AddPanel(overlay, s_Red.WithAlpha(0.4f), s_LowerHalf);

        Assert.Equal("b.b. ....", Picture());
    }

    [Fact]
    public void AStackWhoseViewportIsEmptiedHalfwayDrawsNoCanvas()
    {
        AddPanel(AddOverlayCamera(), s_Red, s_LowerHalf);
        // The base camera ends before its overlay draws, so the stack's area becomes empty when
        // only the canvas is left to draw.
        m_Stage.Rendering.Events.CameraEnds += _ => m_Camera.Viewport = default;

        Assert.Equal(".... ....", Picture());
    }

    [Theory]
    [InlineData(true, "r")]
    [InlineData(false, "b")]
    public void KeysComeInOnlyOnACanvasThatIsSeen(bool isSeen, string pressed)
    {
        AddPanel(m_Camera, s_Red, s_RightHalf);
        AddPanel(null, s_Blue, s_LowerHalf);
        m_Camera.Enabled = isSeen;
        m_Stage.RunFrame();
        // Tab selects a button and Enter presses it. The red canvas was made first and is selected
        // if its camera draws; otherwise the selection passes it by and lands on the blue one.
        m_Stage.Loop.Input.Report(InputEvent.KeyDown(Key.Tab));
        m_Stage.Loop.Input.Report(InputEvent.KeyDown(Key.Enter));
        m_Stage.RunFrame();

        Assert.Equal(pressed, m_Clicked);
    }

    private Camera AddOverlayCamera()
    {
        Camera overlay = m_Stage.AddCamera("overlay", CameraRenderType.Overlay);
        m_Camera.GetSimple2DCameraAdditionalData()!.cameraStack!.Add(overlay);
        return overlay;
    }

    /// <summary>A button over a part of a new canvas, which stands 5 before its camera.</summary>
    private Image AddPanel(Camera? camera, Color color, Rect part)
    {
        Canvas canvas = new SceneObject("canvas").AddComponent<Canvas>();
        (canvas.Mode, canvas.WorldCamera, canvas.Distance) = (camera == null ? CanvasMode.Overlay : CanvasMode.Camera, camera, 5);
        canvas.ReferenceSize = new Vector2(100);
        Image panel = new SceneObject("panel").AddComponent<Image>();
        panel.Color = color;
        panel.Transform.SetParent(canvas.Transform, keepWorldPlacement: false);
        // Has to come before the anchors, which then narrow the panel to its part: s_RightHalf
        // becomes (0.5, 0) to (1, 1).
        panel.UiTransform.Fill();
        (panel.UiTransform.AnchorMin, panel.UiTransform.AnchorMax) = (part.Min, part.Min + part.Size);
        panel.Owner.AddComponent<Button>().OnClick.AddListener(() => m_Clicked = color == s_Red ? "r" : "b");
        return panel;
    }

    private string Picture(RenderTexture? source = null)
    {
        m_Stage.RunFrame();
        Assert.Empty(m_Stage.Messages);
        return Survey(place => m_Stage.ColorAt(place.X, place.Y, source));
    }

    /// <summary>
    /// Press and release are reported together and handled by one frame, so a survey takes eight
    /// frames.
    /// </summary>
    private string Clicks() => Survey(place =>
    {
        m_Clicked = ".";
        m_Stage.Loop.Input.Report(InputEvent.PointerDown(place * AppFacts.ScreenSize));
        m_Stage.Loop.Input.Report(InputEvent.PointerUp(place * AppFacts.ScreenSize));
        m_Stage.RunFrame();
        return m_Clicked;
    });

    /// <summary>
    /// Asks at the middle of each quarter, x = 0.125, 0.375, 0.625 and 0.875, first at y = 0.75 and
    /// then at y = 0.25.
    /// </summary>
    private static string Survey(Func<Vector2, string> ask)
    {
        return $"{Row(0.75f)} {Row(0.25f)}";

        string Row(float y) => string.Concat(Enumerable.Range(0, 4).Select(x => ask(new Vector2((x + 0.5f) / 4, y))));
    }
}
