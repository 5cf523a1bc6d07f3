using System.Numerics;
using Engine.Graphics;
using Engine.Rendering;
using SkiaSharp;

namespace Engine.Ui;

/// <summary>A loop's UI: its canvases, their layout and picture, and the pointers over them.</summary>
public sealed class UiSystem : IDisposable
{
    private readonly List<Canvas> m_Enabled = [];
    private readonly List<Canvas> m_Canvases = [];
    private readonly List<Canvas> m_Overlays = [];
    private readonly UiPicture m_Picture;
    private readonly CameraCanvases m_Cameras;
    private readonly LayoutPass m_Layout = new();
    private readonly List<ScrollRect> m_ScrollRects = [];
    private readonly World m_World;
    private bool m_IsLayoutStale = true;
    private bool m_HasLostAssets;

    internal UiSystem(GameLoop loop)
    {
        m_World = loop.World;
        var pointers = new PointerRouter(loop, this);
        Selection = new Selection(loop);
        m_Picture = new UiPicture(this, m_Overlays);
        loop.World.Rendering.Canvases = m_Cameras = new CameraCanvases(this, loop.World.Rendering, m_Picture);
        loop.World.TransformChanged += FollowTransform;
        loop.Attach(LoopPhase.Input, pointers.Run);
        loop.Attach(LoopPhase.Input, Selection.Run);
        loop.Attach(LoopPhase.Layout, UpdateLayout);
        loop.Attach(LoopPhase.Layout, m_Cameras.BeginFrame);
        loop.Closing += Dispose;
        EngineObject.AssetDestroyed += OnAssetDestroyed;
    }

    /// <summary>Those that hang below no other, from the lowest to the topmost, as the last layout found them.</summary>
    public IReadOnlyList<Canvas> Canvases => m_Canvases;

    /// <summary>What has the keyboard.</summary>
    public Selection Selection { get; }

    /// <summary>Whether the screen's UI differs from the one painted last. As long as it doesn't, a frame costs nothing.</summary>
    public bool NeedsPaint => m_Picture.NeedsPaint(Screen);

    /// <summary>How many graphics of the screen's UI have been painted so far.</summary>
    public long PaintedGraphics => m_Picture.PaintedGraphics;

    internal static Rect Screen => new(0, 0, AppFacts.ScreenSize.X, AppFacts.ScreenSize.Y);

    /// <summary>Grows whenever anything may look different.</summary>
    internal long Changes { get; private set; }

    /// <summary>How many pixels a pointer may move and still be meant for the same place.</summary>
    internal float Tremble => 8 * (m_Canvases.Count > 0 ? m_Canvases[^1].ScaleFactor : 1);

    /// <summary>Draws the canvases that lie on the screen over what the target shows. Only what has changed is painted anew.</summary>
    public void Paint(SKCanvas target)
    {
        target.Save();
        m_Cameras.ClipOverlay(target);
        m_Picture.Paint(target, Screen);
        target.Restore();
    }

    /// <summary>The topmost object that takes pointers at a place on the screen.</summary>
    public SceneObject? Hit(Vector2 screenPosition)
    {
        UpdateLayout();
        for (int i = m_Overlays.Count - 1; i >= 0; i--)
        {
            if (m_Overlays[i].Hit(screenPosition) is { } hit)
            {
                return hit;
            }
        }

        return m_Cameras.Hit(screenPosition);
    }

    /// <summary>Fits the canvases to the screen and arranges what layout groups hold.</summary>
    public void UpdateLayout()
    {
        DropDestroyedAssets();
        ListCanvases();
        foreach (Canvas canvas in m_Canvases)
        {
            canvas.FitToScreen();
        }

        // A scroll view that shows or hides its bars changes the room that its content has.
        for (int round = 0; round < 3 && m_IsLayoutStale; round++)
        {
            m_Layout.Run(m_Canvases);
            m_IsLayoutStale = false;

            // By index: a scroll listener may disable other scroll views.
            for (int i = 0; i < m_ScrollRects.Count; i++)
            {
                m_ScrollRects[i].FollowLayout();
            }
        }
    }

    public void Dispose()
    {
        EngineObject.AssetDestroyed -= OnAssetDestroyed;
        m_Picture.Dispose();
        m_Cameras.Dispose();
    }

    /// <summary>Whether a person can see the canvas that a rectangle belongs to.</summary>
    internal bool IsOnScreen(UiTransform transform) =>
        Canvas.RootOf(transform) is { IsRunning: true } canvas && (canvas.UsedCamera == null || m_Cameras.IsOnScreen(canvas));

    internal void MarkChanged()
    {
        Changes++;
        m_IsLayoutStale = true;
    }

    internal void Add(ScrollRect scrollRect)
    {
        m_ScrollRects.Add(scrollRect);
        MarkChanged();
    }

    internal void Remove(ScrollRect scrollRect) => m_ScrollRects.Remove(scrollRect);

    internal void Add(Canvas canvas) => m_Enabled.Add(canvas);

    internal void Remove(Canvas canvas)
    {
        m_Enabled.Remove(canvas);
        MarkChanged();
    }

    private void FollowTransform(Transform transform)
    {
        // A plain object within a canvas may carry rectangles.
        for (Transform? above = transform; above != null; above = above.Parent)
        {
            if (above is UiTransform)
            {
                MarkChanged();
                return;
            }
        }
    }

    private void OnAssetDestroyed(EngineObject asset)
    {
        if (asset is Texture2D or Sprite or Font or Shader or Material { Shader.UiFilter: not null })
        {
            m_HasLostAssets = true;
            MarkChanged();
        }
    }

    // One pass for all assets destroyed since the last one; it includes hidden graphics.
    private void DropDestroyedAssets()
    {
        if (m_HasLostAssets)
        {
            m_HasLostAssets = false;
            SpritePicture.DropDestroyed();
            foreach (Graphic graphic in m_World.FindAll<Graphic>(includeInactive: true))
            {
                graphic.DropDestroyedAssets();
            }
        }
    }

    // Rebuilt each time: canvases are few, and nothing notifies one when a parent canvas or its camera changes.
    private void ListCanvases()
    {
        List<Canvas> roots = ListPool<Canvas>.Take();
        foreach (Canvas canvas in m_Enabled)
        {
            if (!canvas.IsNested)
            {
                // Of two equal ones, the later lies above.
                int place = roots.Count;
                while (place > 0 && canvas.LiesBelow(roots[place - 1]))
                {
                    place--;
                }

                roots.Insert(place, canvas);
            }
        }

        bool hasChanged = Take(roots, m_Canvases);
        roots.RemoveAll(static canvas => canvas.UsedCamera != null);
        if (Take(roots, m_Overlays) || hasChanged)
        {
            m_Cameras.DropUnused();
            MarkChanged();
        }

        ListPool<Canvas>.Return(roots);
    }

    private static bool Take(List<Canvas> found, List<Canvas> known)
    {
        if (known.SequenceEqual(found))
        {
            return false;
        }

        known.Clear();
        known.AddRange(found);
        return true;
    }
}
