/*
 * Keeps a layer with the finished picture and repaints only the rectangles where something
 * differs. Compare walks the canvases' transforms depth first, checks each graphic against its
 * record from the last walk, and collects the old and new pixels of whatever changed in m_Damage.
 * Paint then redraws those rectangles on m_Layer from m_Shown, empties the damage and draws the
 * whole layer on the target. Compare has to run first, because it sets the size and the list that
 * Paint works from. Records of graphics that are no longer shown go back to a pool.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine.Ui;

/// <summary>
/// Keeps a picture of some canvases and paints again only where something has changed. It draws on whatever canvas it
/// is given: a window's or one in memory.
/// </summary>
internal sealed class UiPainter : IDisposable
{
    private readonly Dictionary<Graphic, PaintedGraphic> m_Painted = [];
    private readonly ObjectPool<PaintedGraphic> m_Spare = new(() => new PaintedGraphic());
    /// <summary>
    /// In painting order, parents before their children; a record's Order is its index here.
    /// </summary>
    private readonly List<PaintedGraphic> m_Shown = [];
    private readonly List<PaintedGraphic> m_ShownBefore = [];
    private readonly DamageRegion m_Damage = new();
    private readonly SKPaint m_Paint = new() { IsAntialias = true };
    private SKColorFilter? m_Tint;
    private SKColorF m_TintColor;
    /// <summary>
    /// Null until the first Paint and again after a change of size; Paint then makes a new one.
    /// </summary>
    private SKSurface? m_Layer;
    private GRRecordingContext? m_LayerContext;
    private SKSizeI m_Size;
    private long m_Pass;
    /// <summary>
    /// The highest previous Order met so far in the current walk.
    /// </summary>
    private int m_LastOrder;
    private Matrix4x4 m_WorldToScreen;
    private float m_CanvasScale;

    /// <summary>How many graphics have been painted so far.</summary>
    public long PaintedGraphics { get; private set; }

    /// <summary>Finds out what differs from the picture; true when it has to be painted.</summary>
    public bool Compare(IReadOnlyList<Canvas> canvases, Rect area)
    {
        // Fractions of a pixel are cut off: a width of 800.7 gives 800.
        var size = new SKSizeI((int)area.Width, (int)area.Height);
        if (size != m_Size)
        {
            m_Size = size;
            m_Layer?.Dispose();
            m_Layer = null;
        }

        // The former list is kept so that records this walk doesn't reach can be found afterwards.
        m_ShownBefore.Clear();
        m_ShownBefore.AddRange(m_Shown);
        m_Shown.Clear();
        m_Pass++;
        m_LastOrder = -1;
        for (int i = 0; i < canvases.Count; i++)
        {
            Canvas canvas = canvases[i];
            // Shifts the area's lower left corner to (0, 0), so that all matrices and clips count
            // in pixels of the layer.
            m_WorldToScreen = canvas.WorldToScreen * Matrix4x4.CreateTranslation(-area.X, -area.Y, 0);
            m_CanvasScale = canvas.ScaleFactor;
            Visit(canvas.Transform, SKRectI.Create(size));
        }

        foreach (PaintedGraphic painted in m_ShownBefore)
        {
            // Not stamped in this walk, so no longer shown. Its bounds have to be read and its key
            // removed before Clear resets both.
            if (painted.Pass != m_Pass)
            {
                m_Damage.Add(painted.Bounds);
                m_Painted.Remove(painted.Graphic);
                painted.Clear();
                m_Spare.Return(painted);
            }
        }

        // Damage adds up over several calls until Paint clears it, so this stays true even if the
        // last walk found nothing new.
        return !m_Damage.IsEmpty;
    }

    public void Paint(SKCanvas target)
    {
        GRRecordingContext? context = target.Context;
        // A surface belongs to the context it was made with, so another context needs a new layer,
        // which starts empty and is damaged all over. In memory both handles are null and the
        // layer is kept.
        if (m_Layer == null || m_LayerContext?.Handle != context?.Handle)
        {
            m_Layer?.Dispose();
            m_Layer = CreateLayer(context);
            m_LayerContext = context;
            m_Damage.Add(SKRectI.Create(m_Size));
        }

        for (int i = 0; i < m_Damage.Areas.Count; i++)
        {
            // A graphic that spans several damaged areas is painted once in each, clipped to it.
            PaintArea(m_Layer.Canvas, m_Damage.Areas[i]);
        }

        m_Damage.Clear();
        // The layer is blended over what the target already holds; UiPicture.Replace therefore
        // clears its target first.
        target.DrawSurface(m_Layer, 0, 0);
    }

    public void Dispose()
    {
        m_Layer?.Dispose();
        m_Tint?.Dispose();
        m_Paint.Dispose();
    }

    private void Visit(Transform transform, SKRectI clip)
    {
        // Skips the whole subtree; the records below it miss this pass's stamp and are dropped by
        // Compare.
        if (!transform.Owner.ActiveInHierarchy)
        {
            return;
        }

        if (transform is UiTransform rectangle)
        {
            // Narrows the clip for this object's own graphic and its descendants, not for its
            // siblings. MapRect yields an upright box, so a turned mask clips to its bounding box.
            if (rectangle.Mask != null)
            {
                var inside = SKRectI.Round(MatrixOf(rectangle).MapRect(UiMesh.FromTop(rectangle.Rect)));
                clip = SKRectI.Intersect(clip, inside);
            }

            if (rectangle.Graphic is { } graphic)
            {
                Compare(graphic, clip);
            }
        }

        IReadOnlyList<Transform> children = transform.Children;
        for (int i = 0; i < children.Count; i++)
        {
            Visit(children[i], clip);
        }
    }

    private void Compare(Graphic graphic, SKRectI clip)
    {
        if (!m_Painted.TryGetValue(graphic, out PaintedGraphic? painted))
        {
            m_Painted.Add(graphic, painted = m_Spare.Take());
            painted.Graphic = graphic;
        }

        graphic.RefreshMesh();
        UiRenderer renderer = graphic.Renderer;
        SKMatrix matrix = MatrixOf(graphic.UiTransform);
        // A fresh or reused record has version -1, which no renderer has as its count starts at 0
        // and grows; whatever else is left in the record therefore doesn't matter.
        bool isNew = painted.Version != renderer.Version || painted.Matrix != matrix || painted.Clip != clip
            || painted.CanvasScale != m_CanvasScale;

        // A graphic that now comes before one that it followed has moved above or below others.
        bool hasMoved = painted.Order < m_LastOrder;
        // If A, B, C had orders 0, 1, 2 and C now comes first, this becomes 2, and A and B count
        // as moved. Max keeps a new graphic's -1 from lowering it.
        m_LastOrder = Math.Max(m_LastOrder, painted.Order);
        if (isNew || hasMoved)
        {
            // The old pixels have to be erased and the new ones painted. Empty bounds, as of a new
            // graphic, add nothing.
            m_Damage.Add(painted.Bounds);
            painted.Matrix = matrix;
            painted.CanvasScale = m_CanvasScale;
            painted.Clip = clip;
            painted.Version = renderer.Version;
            painted.Bounds = PixelsOf(renderer.Mesh, matrix, clip);
            m_Damage.Add(painted.Bounds);
        }

        // Set only after the comparison above, which needs the previous order.
        painted.Order = m_Shown.Count;
        painted.Pass = m_Pass;
        m_Shown.Add(painted);
    }

    /// <summary>With a margin for soft edges.</summary>
    private static SKRectI PixelsOf(UiMesh mesh, in SKMatrix matrix, SKRectI clip)
    {
        SKRect bounds = matrix.MapRect(mesh.Bounds);
        // From 10.3 to 20.6 becomes 9 to 22: one pixel more on each side, then rounded outwards
        // and cut to the clip. Without it, soft edges would leave traces when the graphic moves.
        return mesh.Parts.IsEmpty || !bounds.IntersectsWith(clip)
            ? SKRectI.Empty
            : SKRectI.Intersect(clip, SKRectI.Ceiling(SKRect.Inflate(bounds, 1, 1), outwards: true));
    }

    private void PaintArea(SKCanvas canvas, SKRectI area)
    {
        canvas.Save();
        canvas.ClipRect(area);
        // Translucent graphics would otherwise be blended onto their former picture. Everything
        // that reaches into the area, changed or not, is then painted again in order.
        canvas.Clear(SKColors.Transparent);
        foreach (PaintedGraphic painted in m_Shown)
        {
            if (painted.Bounds.IntersectsWith(area))
            {
                Paint(canvas, painted.Graphic, painted);
            }
        }

        canvas.Restore();
    }

    private void Paint(SKCanvas canvas, Graphic graphic, PaintedGraphic painted)
    {
        PaintedGraphics++;
        canvas.Save();
        // The clip is in pixels of the layer, so it is set before the matrix that switches to the
        // graphic's units.
        canvas.ClipRect(painted.Clip);
        canvas.SetMatrix(painted.Matrix);

        // At rest everything stands on whole pixels; what grows, shrinks or turns moves smoothly instead.
        float scale = painted.CanvasScale;
        SKMatrix matrix = painted.Matrix;
        bool isAtRest = matrix.SkewX == 0 && matrix.SkewY == 0
            && MathF.Abs(matrix.ScaleX - scale) < 1e-4f && MathF.Abs(matrix.ScaleY - scale) < 1e-4f;
        // What is left of the area and the clip, in the graphic's own units like the parts it is
        // compared with.
        SKRect seen = canvas.LocalClipBounds;
        foreach (ref readonly UiPart part in graphic.Renderer.Mesh.Parts)
        {
            // Of a long text, most lines lie outside.
            if (part.Area.IntersectsWith(seen))
            {
                Paint(canvas, part, graphic, scale, isAtRest ? matrix : null);
            }
        }

        canvas.Restore();
    }

    private void Paint(SKCanvas canvas, in UiPart part, Graphic graphic, float scale, in SKMatrix? atRest)
    {
        Color color = part.Color * graphic.Renderer.Tint;
        SKColorFilter? filter = graphic.Filter;
        // The paint is shared by all parts, so its filter is set anew for each; Tinted may replace
        // it.
        m_Paint.ColorFilter = filter;
        if (part.Window is { } window)
        {
            canvas.Save();
            canvas.ClipRect(atRest is { } fixedAt ? OnWholePixels(fixedAt, window) : window, antialias: true);
        }

        switch (part.Kind)
        {
            case UiPartKind.Box:
                SetColor(color);
                canvas.DrawRect(atRest is { } boxed ? OnWholePixels(boxed, part.Area) : part.Area, m_Paint);
                break;
            case UiPartKind.Glyphs:
                SetColor(color);
                SKPoint origin = atRest is { } placed ? OnWholePixels(placed, part.Origin) : part.Origin;
                canvas.DrawText(part.Glyphs!, origin.X, origin.Y, m_Paint);
                break;
            // A sprite can be destroyed after the mesh was built, and DropDestroyed may have freed
            // its images. Boxes and glyphs, which have no picture, are handled above.
            case var _ when part.Picture!.IsGone:
                break;
            default:
                SpritePicture picture = Tinted(part.Picture!, color, filter);
                if (part.Kind == UiPartKind.Sliced)
                {
                    picture.DrawSliced(canvas, atRest is { } matrix ? OnWholePixels(matrix, part.Area) : part.Area, scale, m_Paint);
                }
                else
                {
                    picture.DrawStretched(canvas, part.Area, scale, m_Paint);
                }

                break;
        }

        if (part.Window != null)
        {
            canvas.Restore();
        }
    }

    private void SetColor(Color color) => m_Paint.ColorF = new SKColorF(color.R, color.G, color.B, color.A);

    // A colour filter on each draw is slow, so shapes take the paint's colour, and pictures are filtered once.
    private SpritePicture Tinted(SpritePicture picture, Color color, SKColorFilter? filter)
    {
        if (picture.IsShape)
        {
            SetColor(color);
            return picture;
        }

        SetColor(new Color(1, 1, 1, color.A));
        // Replaces the graphic's filter, which Through has already applied to the picture; left in
        // place, it would act twice. White needs no tint, and the opacity is in the paint's
        // colour.
        m_Paint.ColorFilter = color is { R: 1, G: 1, B: 1 } ? null : TintOf(new SKColorF(color.R, color.G, color.B));
        return filter == null ? picture : picture.Through(filter);
    }

    private SKColorFilter TintOf(SKColorF color)
    {
        // Only the last colour's filter is kept, so successive parts of one colour share it.
        if (m_Tint == null || m_TintColor != color)
        {
            m_Tint?.Dispose();
            m_TintColor = color;
            m_Tint = SKColorFilter.CreateBlendMode((SKColor)color, SKBlendMode.Modulate);
        }

        return m_Tint;
    }

    // Text is only sharp when its base line is: glyphs lie on whole pixels wherever the layout puts them.
    private static SKPoint OnWholePixels(in SKMatrix matrix, SKPoint point)
    {
        // Rounds in pixels and maps back, which works only without skew, as at rest. With a scale
        // of 2 and a shift of 10.5, 3.1 lands on 16.7, is rounded to 17 and comes back as 3.25.
        SKPoint pixel = matrix.MapPoint(point);
        return new SKPoint((MathF.Round(pixel.X) - matrix.TransX) / matrix.ScaleX, (MathF.Round(pixel.Y) - matrix.TransY) / matrix.ScaleY);
    }

    private static SKRect OnWholePixels(in SKMatrix matrix, SKRect area)
    {
        SKPoint topLeft = OnWholePixels(matrix, area.Location), bottomRight = OnWholePixels(matrix, new SKPoint(area.Right, area.Bottom));

        // A thin line stays a line.
        float right = area.Width > 0 ? Math.Max(bottomRight.X, topLeft.X + (1 / matrix.ScaleX)) : topLeft.X;
        // One pixel is 1 / scale units: at scale 2, a height of 0.2 whose edges round to the same
        // pixel becomes 0.5. An empty area stays empty.
        float bottom = area.Height > 0 ? Math.Max(bottomRight.Y, topLeft.Y + (1 / matrix.ScaleY)) : topLeft.Y;
        return new SKRect(topLeft.X, topLeft.Y, right, bottom);
    }

    // Our y points up, Skia's down.
    private SKMatrix MatrixOf(UiTransform transform)
    {
        Matrix4x4 seen = transform.LocalToWorld * m_WorldToScreen;
        // Both the graphic's y and the screen's are turned over, so M22 keeps its sign while M21
        // and M12 change theirs. In a height of 600, a pivot 100 above the bottom lands at 500
        // from the top. Depth is dropped.
        return new SKMatrix(seen.M11, -seen.M21, seen.M41, -seen.M12, seen.M22, m_Size.Height - seen.M42, 0, 0, 1);
    }

    private SKSurface CreateLayer(GRRecordingContext? context)
    {
        SKColorType colors = context == null ? SKColorType.Bgra8888 : SKColorType.Rgba8888;
        // A surface needs at least one pixel, even when the area is empty.
        var info = new SKImageInfo(Math.Max(1, m_Size.Width), Math.Max(1, m_Size.Height), colors, SKAlphaType.Premul);
        // Create returns null when it can't provide the surface; that ends here instead of at the
        // first drawing.
        return (context == null ? SKSurface.Create(info) : SKSurface.Create(context, true, info))
            ?? throw new InvalidOperationException($"The UI can't get a picture of {info.Width} x {info.Height} pixels.");
    }
}
