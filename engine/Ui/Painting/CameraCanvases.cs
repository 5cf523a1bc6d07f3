using System.Numerics;
using Engine.Graphics;
using Engine.Rendering;
using SkiaSharp;

namespace Engine.Ui;

/// <summary>Gives cameras the UI's pictures to draw, and records where on the screen each canvas ended up, for hit tests.</summary>
internal sealed class CameraCanvases(UiSystem ui, RenderWorld rendering, UiPicture overlay) : ICanvasSource, IDisposable
{
    private const int OverlayPass = 1;

    private readonly Dictionary<Canvas, UiPicture> m_Pictures = [];

    // In the order of drawing. One without a canvas is a camera's background, which covers all before it.
    private readonly List<(Canvas? Canvas, Camera Camera, Rect Area)> m_OnScreen = [];
    private readonly List<(Rect Area, SKRegionOperation Operation)> m_OverlayLeft = [];
    private readonly Blitter m_Blitter = new();

    private Material Material => field ??= new Material(
        Resources.Load<Shader>("shaders/Canvas") ?? throw new FileNotFoundException("There is no shader \"shaders/Canvas\"."));

    public void BeginFrame()
    {
        m_OnScreen.Clear();
        m_OverlayLeft.Clear();
    }

    public void QueueCanvases(CullingParameters view)
    {
        Camera camera = view.Camera;
        Rect area = camera.Host.PixelRect;

        // A camera stack is drawn to its end even if an event handler has emptied its viewport.
        if (area is not { Width: > 0, Height: > 0 })
        {
            return;
        }

        bool isOnScreen = camera.Host.TargetTexture == null;
        if (isOnScreen && camera.Host == camera)
        {
            m_OnScreen.Add((null, camera, area));
            m_OverlayLeft.Add((area, SKRegionOperation.Union));
        }

        // A CameraBegins handler may have moved the camera.
        ui.UpdateLayout();
        for (int i = 0; i < ui.Canvases.Count; i++)
        {
            Canvas canvas = ui.Canvases[i];
            var place = new Bounds(canvas.Transform.Position, Vector3.Zero);
            if (canvas.UsedCamera != camera || (view.LayerMask & (1 << canvas.Owner.Layer)) == 0 || !view.Sees(place))
            {
                continue;
            }

            if (isOnScreen)
            {
                m_OnScreen.Add((canvas, camera, area));
            }

            if (rendering.Device is { } device)
            {
                var settings = new InstancedDrawSettings(Material)
                {
                    Layer = canvas.Owner.Layer,
                    Priority = canvas.SortingOrder,
                    WorldBounds = place,
                    Camera = camera,
                };
                m_Blitter.Queue(rendering, settings, PictureOf(canvas).ToTexture(device, area));
            }
        }
    }

    public void DrawOverlay(Camera camera, CommandBuffer commands)
    {
        if (rendering.Device is not { } device)
        {
            return;
        }

        Rect area = camera.Host.PixelRect;
        Vector2 screen = AppFacts.ScreenSize;
        var part = new Vector4(area.Size / screen, area.X / screen.X, area.Y / screen.Y);
        m_Blitter.Blit(commands, overlay.ToTexture(device, UiSystem.Screen), part, Material, OverlayPass);
        m_OverlayLeft.Add((area, SKRegionOperation.Difference));
    }

    /// <summary>Keeps the window from painting the screen's UI again where cameras have drawn it in this frame.</summary>
    public void ClipOverlay(SKCanvas target)
    {
        if (!m_OverlayLeft.Exists(static step => step.Operation == SKRegionOperation.Difference))
        {
            return;
        }

        using var left = new SKRegion(FromTop(UiSystem.Screen));
        foreach ((Rect area, SKRegionOperation operation) in m_OverlayLeft)
        {
            left.Op(FromTop(area), operation);
        }

        target.ClipRegion(left);
    }

    /// <summary>The topmost object that takes pointers among those that the last frame showed at a place of the screen.</summary>
    public SceneObject? Hit(Vector2 position)
    {
        for (int i = m_OnScreen.Count - 1; i >= 0; i--)
        {
            (Canvas? canvas, Camera camera, Rect area) = m_OnScreen[i];
            if (!area.Contains(position) || !camera.IsActiveAndEnabled)
            {
                continue;
            }

            if (canvas == null)
            {
                return null;
            }

            if (canvas.UsedCamera == camera && ui.Canvases.Contains(canvas) && canvas.Hit(position) is { } hit)
            {
                return hit;
            }
        }

        return null;
    }

    public bool IsOnScreen(Canvas canvas) => m_OnScreen.Exists(shown => shown.Canvas == canvas);

    /// <summary>Lets go of the pictures of canvases that no camera can draw any more.</summary>
    public void DropUnused()
    {
        foreach ((Canvas canvas, UiPicture picture) in m_Pictures)
        {
            if (canvas.UsedCamera == null || !ui.Canvases.Contains(canvas))
            {
                picture.Dispose();
                m_Pictures.Remove(canvas);
            }
        }
    }

    public void Dispose()
    {
        foreach (UiPicture picture in m_Pictures.Values)
        {
            picture.Dispose();
        }

        m_Pictures.Clear();
        m_Blitter.Dispose();
    }

    private static SKRectI FromTop(Rect area) =>
        SKRectI.Create((int)area.X, (int)(AppFacts.ScreenSize.Y - area.YMax), (int)area.Width, (int)area.Height);

    private UiPicture PictureOf(Canvas canvas)
    {
        if (!m_Pictures.TryGetValue(canvas, out UiPicture? picture))
        {
            m_Pictures.Add(canvas, picture = new UiPicture(ui, [canvas]));
        }

        return picture;
    }
}
