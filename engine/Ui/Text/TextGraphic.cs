using System.Numerics;
using SkiaSharp;
using Topten.RichTextKit;

namespace Engine.Ui;

/// <summary>What plain and rich-text labels share.</summary>
public abstract class TextGraphic : Graphic, ILayoutSize
{
    [Stored("text")]
    private string m_Text = "";

    [Stored("font")]
    private Font? m_Font;

    [Stored("fontSize")]
    private float m_FontSize = 14;

    [Stored("fontStyle")]
    private FontStyle m_FontStyle;

    [Stored("alignment")]
    private TextAlign m_Alignment;

    [Stored("lineSpacing")]
    private float m_LineSpacing = 1;

    [Stored("wraps")]
    private bool m_Wraps = true;

    private TextLayout m_Layout = new();
    private TextLayout? m_Unwrapped;
    private TextEditing? m_Editing;
    private Vector2 m_Scroll;
    private bool m_IsCutOff;

    public virtual string Text { get => m_Text; set => Set(ref m_Text, value ?? ""); }

    /// <summary>The default font stands in for none, and for a destroyed one.</summary>
    public Font Font { get => m_Font.IsAlive() ? m_Font : Font.Default; set => Set(ref m_Font, value); }

    public float FontSize { get => m_FontSize; set => Set(ref m_FontSize, value); }

    public FontStyle FontStyle { get => m_FontStyle; set => Set(ref m_FontStyle, value); }

    public TextAlign Alignment { get => m_Alignment; set => Set(ref m_Alignment, value); }

    /// <summary>A multiplier of the font's own line height.</summary>
    public float LineSpacing { get => m_LineSpacing; set => Set(ref m_LineSpacing, value); }

    /// <summary>Whether lines break at the rectangle's edge.</summary>
    public bool Wraps { get => m_Wraps; set => Set(ref m_Wraps, value); }

    private protected virtual bool HasMarkup => false;

    /// <summary>Set while an input field is typed into.</summary>
    internal TextEditing? Editing { get => m_Editing; set => Set(ref m_Editing, value); }

    /// <summary>How far the text is moved within the rectangle, which then cuts it off.</summary>
    internal Vector2 Scroll { get => m_Scroll; set => Set(ref m_Scroll, value); }

    internal bool IsCutOff { get => m_IsCutOff; set => Set(ref m_IsCutOff, value); }

    /// <summary>The text as it stands in the rectangle now.</summary>
    internal TextLayout Layout
    {
        get
        {
            m_Layout.Update(m_Text, SettingsFor(m_Wraps ? Math.Max(1, UiTransform.Size.X) : float.PositiveInfinity));
            return m_Layout;
        }
    }

    public float PreferredSize(Axis axis)
    {
        if (axis == Axis.Vertical)
        {
            return Layout.Height;
        }

        TextLayout unwrapped = m_Wraps ? m_Unwrapped ??= new TextLayout() : m_Layout;
        unwrapped.Update(m_Text, SettingsFor(float.PositiveInfinity));
        return MathF.Ceiling(unwrapped.Width);
    }

    protected override void OnPopulateMesh(UiMesh mesh)
    {
        mesh.Clear();
        mesh.Window = m_IsCutOff ? Window : null;
        TextLayout layout = Layout;
        AddEditing(mesh);
        foreach (PlacedParagraph placed in layout.Paragraphs)
        {
            foreach (GlyphRun run in placed.Paragraph.Runs)
            {
                SKPoint start = LineStart(placed, run.Line);
                float baseline = start.Y + run.Baseline;
                Color color = run.Style.Color is { } own ? own.WithAlpha(own.A * Color.A) : Color;
                mesh.AddGlyphs(run.Glyphs, start.X + run.X, baseline, run.Bounds, color);
                AddStrokes(mesh, run, start.X + run.X, baseline, color);
            }
        }
    }

    internal override void DropDestroyedAssets()
    {
        base.DropDestroyedAssets();
        if (m_Layout.HasLostFont || m_Unwrapped is { HasLostFont: true })
        {
            (m_Layout, m_Unwrapped) = (new TextLayout(), null);
            DropMesh();
        }
    }

    /// <summary>Where a line begins in the mesh's space: its left end, and the paragraph's top.</summary>
    internal SKPoint LineStart(in PlacedParagraph placed, int line)
    {
        Rect rect = UiTransform.Rect;
        float room = rect.Width - placed.Paragraph.WidthOfLine(line);
        float x = rect.X + ((m_IsCutOff ? Math.Max(0, room) : room) * m_Alignment.Across()) + m_Scroll.X;
        return new SKPoint(x, TextTop(rect) + placed.Top);
    }

    /// <summary>The boundary between characters that is nearest to a point, given in the object's own space.</summary>
    internal int BoundaryAt(Vector2 point)
    {
        float y = -point.Y - TextTop(UiTransform.Rect);
        PlacedParagraph placed = Layout.ParagraphAt(y);
        float x = point.X - LineStart(placed, placed.Paragraph.LineAt(y - placed.Top)).X;
        return placed.Start + placed.Paragraph.BoundaryAt(x, y - placed.Top);
    }

    /// <summary>The caret before a character, as a rectangle without width in the object's own space.</summary>
    internal Rect CaretAt(int character)
    {
        PlacedParagraph placed = Layout.ParagraphOf(character);
        (float x, float top, float height, int line) = placed.Paragraph.CaretAt(character - placed.Start);
        SKPoint start = LineStart(placed, line);
        return new Rect(start.X + x, -(start.Y + top + height), 0, height);
    }

    /// <summary>The shown character under a point of the object's own space, or -1.</summary>
    internal int CharacterAt(Vector2 point)
    {
        float y = -point.Y - TextTop(UiTransform.Rect);
        if (y < 0 || y >= Layout.Height)
        {
            return -1;
        }

        PlacedParagraph placed = Layout.ParagraphAt(y);
        float x = point.X - LineStart(placed, placed.Paragraph.LineAt(y - placed.Top)).X;
        int character = placed.Paragraph.CharacterAt(x, y - placed.Top);
        return character < 0 ? -1 : placed.Start + character;
    }

    /// <summary>
    /// The clip rectangle of a scrollable text. A single line is clipped only at the sides, so that descenders stay whole.
    /// </summary>
    private Rect Window
    {
        get
        {
            Rect rect = UiTransform.Rect;
            return m_Wraps ? rect : rect with { Y = rect.Y - m_FontSize, Height = rect.Height + (2 * m_FontSize) };
        }
    }

    private void AddEditing(UiMesh mesh)
    {
        if (m_Editing is not { } editing)
        {
            return;
        }

        AddRange(mesh, editing.SelectionStart, editing.SelectionEnd, static area => area, editing.SelectionColor);
        AddRange(mesh, editing.ComposedStart, editing.ComposedEnd, static area => area with { Height = 1.5f }, editing.CaretColor);
        if (editing.ShowsCaret)
        {
            mesh.AddBox(CaretAt(editing.Caret) with { Width = 2 }, editing.CaretColor);
        }
    }

    private void AddRange(UiMesh mesh, int start, int end, Func<Rect, Rect> shape, Color color)
    {
        // Line by line: a range is as wide as what it covers of each.
        while (start < end)
        {
            Rect first = CaretAt(start);
            int next = start + 1;
            while (next < end && CaretAt(next).Y == first.Y)
            {
                next++;
            }

            Rect last = CaretAt(next);
            float right = last.Y == first.Y ? last.X : LineEndOf(start);
            mesh.AddBox(shape(first with { Width = right - first.X }), color);
            start = next;
        }
    }

    private float LineEndOf(int character)
    {
        PlacedParagraph placed = Layout.ParagraphOf(character);
        int line = placed.Paragraph.CaretAt(character - placed.Start).Line;
        return LineStart(placed, line).X + placed.Paragraph.WidthOfLine(line);
    }

    private float TextTop(Rect rect)
    {
        // A line for which the rectangle is too low sticks out above as much as below.
        float room = rect.Height - m_Layout.Height;
        float down = room < -0.5f && m_Layout.IsSingleLine ? 0.5f : m_Alignment.Down();

        // Vertically centred text is shifted so that it looks centred, as on a button.
        float shift = down == 0.5f ? Font.CenterShift * m_FontSize : 0;
        return -rect.YMax + (room * down) - shift - m_Scroll.Y;
    }

    private static void AddStrokes(UiMesh mesh, in GlyphRun run, float x, float baseline, Color color)
    {
        float thickness = Math.Max(1, run.Style.FontSize / 16);
        if (run.Style.Underline != UnderlineStyle.None)
        {
            mesh.AddBox(new Rect(x, -baseline - (run.Style.FontSize * 0.14f) - thickness, run.Width, thickness), color);
        }

        if (run.Style.StrikeThrough != StrikeThroughStyle.None)
        {
            mesh.AddBox(new Rect(x, -baseline + (run.Style.FontSize * 0.34f), run.Width, thickness), color);
        }
    }

    private TextSettings SettingsFor(float width) => new(Font, m_FontSize, m_FontStyle, m_LineSpacing, HasMarkup, width);

    private void Set<T>(ref T field, T value)
    {
        if (!EqualityComparer<T>.Default.Equals(field, value))
        {
            field = value;
            SetVerticesDirty();
        }
    }
}
