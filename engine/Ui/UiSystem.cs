using System.Numerics;
using Engine.Graphics;
using Engine.Rendering;
using SkiaSharp;

namespace Engine.Ui;

/// <summary>A loop's UI: its canvases, their layout and picture, and the pointers over them.</summary>
public sealed class UiSystem : IDisposable
{
    private readonly List<Canvas> m_Canvases = [];
    private readonly UiPainter m_Painter = new();
    private readonly LayoutPass m_Layout = new();
    private readonly List<ScrollRect> m_ScrollRects = [];
    private readonly World m_World;
    private Vector2 m_Screen;
    private bool m_HasChanged = true;
    private bool m_IsLayoutStale = true;
    private bool m_NeedsPaint;
    private bool m_HasLostAssets;

    internal UiSystem(GameLoop loop)
    {
        m_World = loop.World;
        var pointers = new PointerRouter(loop, this);
        Selection = new Selection(loop);
        loop.World.TransformChanged += transform =>
        {
            if (transform is UiTransform)
            {
                MarkChanged();
            }
        };
        loop.Attach(LoopPhase.Input, pointers.Run);
        loop.Attach(LoopPhase.Input, Selection.Run);
        loop.Attach(LoopPhase.Layout, UpdateLayout);
        loop.Closing += Dispose;
        EngineObject.AssetDestroyed += OnAssetDestroyed;
    }

    /// <summary>In the order in which they are drawn.</summary>
    public IReadOnlyList<Canvas> Canvases => m_Canvases;

    /// <summary>What has the keyboard.</summary>
    public Selection Selection { get; }

    /// <summary>Whether the picture differs from the one painted last. As long as it doesn't, a frame costs nothing.</summary>
    public bool NeedsPaint
    {
        get
        {
            if (m_HasChanged)
            {
                UpdateLayout();
                m_HasChanged = false;
                m_NeedsPaint |= m_Painter.Compare(m_Canvases, m_Screen);
            }

            return m_NeedsPaint;
        }
    }

    /// <summary>How many graphics have been painted so far.</summary>
    public long PaintedGraphics => m_Painter.PaintedGraphics;

    /// <summary>Pixels of the topmost canvas's unit.</summary>
    internal float Density => m_Canvases.Count > 0 ? m_Canvases[^1].ScaleFactor : 1;

    /// <summary>How many pixels a pointer may move and still be meant for the same place.</summary>
    internal float Tremble => 8 * Density;

    /// <summary>Draws all canvases over what the target shows. Only what has changed is painted anew.</summary>
    public void Paint(SKCanvas target)
    {
        _ = NeedsPaint;
        m_NeedsPaint = false;
        m_Painter.Paint(target);
    }

    /// <summary>The topmost object that takes pointers at a place on the screen.</summary>
    public SceneObject? Hit(Vector2 screenPosition)
    {
        UpdateLayout();
        for (int i = m_Canvases.Count - 1; i >= 0; i--)
        {
            if (Hit(m_Canvases[i].Transform, screenPosition, m_Canvases[i].UsedCamera) is { } hit)
            {
                return hit;
            }
        }

        return null;
    }

    /// <summary>Fits the canvases to the screen and arranges what layout groups hold.</summary>
    public void UpdateLayout()
    {
        DropDestroyedAssets();
        bool isResized = m_Screen != AppFacts.ScreenSize;
        m_Screen = AppFacts.ScreenSize;
        foreach (Canvas canvas in m_Canvases)
        {
            if (isResized || canvas.UsedCamera != null)
            {
                canvas.FitToScreen();
            }
        }

        // A scroll view that shows or hides its bars changes the room that its content has.
        for (int i = 0; i < 3 && m_IsLayoutStale; i++)
        {
            m_Layout.Run(m_Canvases);
            m_IsLayoutStale = false;
            foreach (ScrollRect scrollRect in m_ScrollRects)
            {
                scrollRect.FollowLayout();
            }
        }
    }

    public void Dispose()
    {
        EngineObject.AssetDestroyed -= OnAssetDestroyed;
        m_Painter.Dispose();
    }

    internal void MarkChanged()
    {
        m_HasChanged = true;
        m_IsLayoutStale = true;
    }

    internal void Add(ScrollRect scrollRect)
    {
        m_ScrollRects.Add(scrollRect);
        MarkChanged();
    }

    internal void Remove(ScrollRect scrollRect) => m_ScrollRects.Remove(scrollRect);

    internal void Add(Canvas canvas)
    {
        if (!canvas.IsNested)
        {
            m_Canvases.Add(canvas);
            SortCanvases();
        }
    }

    internal void Remove(Canvas canvas)
    {
        m_Canvases.Remove(canvas);
        MarkChanged();
    }

    internal void SortCanvases()
    {
        // Stable: of two equal ones, the later lies above.
        Canvas[] sorted = [.. m_Canvases.OrderBy(c => c.SortingOrder)];
        m_Canvases.Clear();
        m_Canvases.AddRange(sorted);
        MarkChanged();
    }

    private void OnAssetDestroyed(EngineObject asset)
    {
        if (asset is Texture2D or Sprite or Font or Shader or Material { Shader.UiFilter: not null })
        {
            m_HasLostAssets = m_HasChanged = true;
        }
    }

    // Once for all that went together, and for hidden graphics too.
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

    // The reverse of the drawing order: what is drawn last lies on top.
    private static SceneObject? Hit(Transform transform, Vector2 position, Camera? camera)
    {
        if (!transform.Owner.ActiveInHierarchy || (transform is UiTransform { Mask: not null } mask && !mask.Covers(position, camera)))
        {
            return null;
        }

        for (int i = transform.Children.Count - 1; i >= 0; i--)
        {
            if (Hit(transform.Children[i], position, camera) is { } hit)
            {
                return hit;
            }
        }

        return transform is UiTransform { Graphic.RaycastTarget: true } own && own.Covers(position, camera) ? transform.Owner : null;
    }
}
