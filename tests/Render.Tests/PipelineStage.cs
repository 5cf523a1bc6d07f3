/*
 * Sets up a game loop with the pipeline for a test and takes it down again. The constructor
 * changes settings of the whole process, namely the screen size, the pipeline asset and the
 * console event, so a stage has to be disposed before another test relies on them. A test adds
 * cameras and squares, calls RunFrame, and then reads Events, Messages, the recorded commands or,
 * with a window, the pixels through ColorAt.
 */
using System.Numerics;
using Engine;
using Engine.Desktop;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Tests.Graphics;
using Render.Pipeline;

namespace Render.Tests;

/// <summary>A world that the pipeline draws, into a real window or, without one, only into the recorded list.</summary>
internal sealed class PipelineStage : IDisposable
{
    public const int Width = 64;
    public const int Height = 32;

    private readonly Material m_Opaque = new(Resources.Load<Shader>("shaders/Opaque")!);
    private readonly DesktopWindow? m_Window;
    /// <summary>
    /// Field initializers run before the constructor's body, so this still holds the size from
    /// before the stage; Dispose restores it.
    /// </summary>
    private readonly Vector2 m_OuterScreen = AppFacts.ScreenSize;

    public PipelineStage(bool hasWindow = false)
    {
        AppFacts.ScreenSize = new Vector2(Width, Height);
        GraphicsSettings.PipelineAsset = Resources.Load<Simple2DRPAsset>(nameof(Simple2DRPAsset));
        Rendering = Loop.World.Rendering;
        if (hasWindow)
        {
            m_Window = VirtualScreen.OpenWindow(Width, Height);
            Rendering.Device = m_Window.Graphics;
        }

        // The console is static and needs the unsubscription in Dispose. The events below belong
        // to this stage's own loop and end with it.
        EngineConsole.Written += Note;
        Rendering.Events.CameraBegins += camera => Events.Add($"+{camera.Name}");
        Rendering.Events.CameraEnds += camera => Events.Add($"-{camera.Name}");
        Rendering.Events.FrameBegins += _ => Events.Add("frame");
        Rendering.Events.FrameEnds += _ => Events.Add("end");
    }

    public GameLoop Loop { get; } = new();

    public RenderWorld Rendering { get; }

    public List<string> Events { get; } = [];

    public List<string> Messages { get; } = [];

    public DesktopWindow Window => m_Window!;

    /// <summary>
    /// Only for a stage with a window; ColorAt depends on it too.
    /// </summary>
    public GraphicsDevice Device => m_Window!.Graphics;

    /// <summary>A camera at the origin that sees the square from (-1, -1) to (1, 1) over its whole viewport, 10 deep.</summary>
    public Camera AddCamera(string name, CameraRenderType? type = CameraRenderType.Base, float depth = 0)
    {
        Camera camera = new SceneObject(name).AddComponent<Camera>();
        camera.Near = 0;
        camera.Far = 10;
        // This is half the visible height. The width follows the aspect, so over the full 64 by 32
        // pixels x runs from -2 to 2.
        camera.OrthographicSize = 1;
        camera.Depth = depth;
        // Null leaves the camera without additional data, and so without a stack to add to.
        if (type is { } wanted)
        {
            camera.Owner.AddComponent<Simple2DCameraAdditionalData>().renderType = wanted;
        }

        return camera;
    }

    /// <summary>A square of one colour that covers a part of what cameras see, at a distance.</summary>
    public MeshRenderer AddSquare(Color32 color, Rect area, float distance, int layer = 0, Material? material = null)
    {
        var mesh = new Mesh { SubMeshCount = 1 };
        mesh.SetPositions([new(area.X, area.Y, 0), new(area.XMax, area.Y, 0), new(area.X, area.YMax, 0), new(area.XMax, area.YMax, 0)]);
        mesh.SetColors([color, color, color, color]);
        // Two triangles that share the diagonal from the lower right to the upper left corner.
        mesh.SetTriangles(0, [0, 1, 2, 2, 1, 3]);
        mesh.RecalculateBounds();
        var owner = new SceneObject("square") { Layer = layer };
        owner.Transform.Position = new Vector3(0, 0, distance);
        MeshRenderer renderer = owner.AddComponent<MeshRenderer>();
        // The filter is never added here: it comes along with the renderer.
        owner.GetComponent<MeshFilter>()!.SharedMesh = mesh;
        renderer.SharedMaterial = material ?? m_Opaque;
        return renderer;
    }

    public void RunFrame(float seconds = 0.1f)
    {
        // Cleared first, so that both lists tell of this frame alone.
        Events.Clear();
        Messages.Clear();
        Loop.RunFrame(seconds);
    }

    /// <summary>The colour at a place of the window, both from 0 to 1, as "r", "g", "b", a mixture of them, or "." for black.</summary>
    public string ColorAt(float x, float y, RenderTexture? source = null)
    {
        byte[] pixels = Device.ReadPixels(source);
        int width = source?.Width ?? Width;
        int height = source?.Height ?? Height;
        // Four bytes for each pixel, row by row from the bottom. In the window (0.75, 0.25) is row
        // 8 and column 48, so byte (8 * 64 + 48) * 4 = 2240. Both places must stay below 1, as 1
        // is already past the last row or column.
        int start = (((int)(y * height) * width) + (int)(x * width)) * 4;
        // A channel counts from 128 on, and alpha is left out.
        string color = string.Concat("rgb".Where((_, i) => pixels[start + i] > 127));
        return color.Length == 0 ? "." : color;
    }

    public void Dispose()
    {
        EngineConsole.Written -= Note;
        // The loop goes before the window, whose graphics device its world draws with.
        Loop.Dispose();
        m_Window?.Dispose();
        AppFacts.ScreenSize = m_OuterScreen;
        GraphicsSettings.PipelineAsset = null;
        GraphicsSettings.PipelineDrawsOverlayUi = false;
    }

    private void Note(ConsoleMessage message) => Messages.Add(message.Text);
}
