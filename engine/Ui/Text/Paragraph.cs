using SkiaSharp;
using Topten.RichTextKit;

namespace Engine.Ui;

/// <summary>
/// The text between two line ends, broken into the lines that fit and ready to draw. It doesn't know where in the label it
/// stands.
/// </summary>
internal sealed class Paragraph
{
    private readonly TextBlock m_Block;
    private readonly TextSettings m_Settings;
    private List<GlyphRun>? m_Runs;

    public Paragraph(string source, MarkupReader markup, in TextSettings settings)
    {
        m_Settings = settings;
        m_Block = new TextBlock { FontMapper = settings.Font.Mapper, Alignment = TextAlignment.Left };
        if (float.IsFinite(settings.WrapWidth))
        {
            // Rounding must not break a label that is exactly as wide as its text.
            m_Block.MaxWidth = settings.WrapWidth + 0.01f;
        }

        markup.Read(source, m_Block.AddText, (id, idStart, start, end) => Links.Add((id, idStart, start, end - start)));
        m_Block.Layout();
        Text = m_Block.Length == 0 ? "" : m_Block.ToString();
        Width = m_Block.MeasuredWidth;
        Height = m_Block.Lines.Count == 0 ? EmptyLineHeight : m_Block.MeasuredHeight;
    }

    /// <summary>What is shown, without markup.</summary>
    public string Text { get; }

    public float Width { get; }

    public float Height { get; }

    public int LineCount => Math.Max(1, m_Block.Lines.Count);

    public List<(string Id, int IdStart, int Start, int Length)> Links { get; } = [];

    /// <summary>Made when first drawn.</summary>
    public IReadOnlyList<GlyphRun> Runs => m_Runs ??= MakeRuns();

    private float EmptyLineHeight
    {
        get
        {
            using var font = new SKFont(m_Settings.Font.Typeface, m_Settings.Size);
            return (font.Metrics.Descent - font.Metrics.Ascent) * m_Settings.LineSpacing;
        }
    }

    public float WidthOfLine(int line) => line < m_Block.Lines.Count ? m_Block.Lines[line].Width : 0;

    /// <summary>The caret before a character: x from the line's start, y from the paragraph's top.</summary>
    public (float X, float Top, float Height, int Line) CaretAt(int character)
    {
        if (m_Block.Lines.Count == 0)
        {
            return (0, 0, Height, 0);
        }

        CaretInfo caret = m_Block.GetCaretInfo(new CaretPosition(m_Block.CharacterToCodePointIndex(character)));
        TextLine line = m_Block.Lines[caret.LineIndex];
        return (caret.CaretXCoord, line.YCoord, line.Height, caret.LineIndex);
    }

    /// <summary>The character boundary nearest to a point that is counted from the left of the line at that height.</summary>
    public int BoundaryAt(float x, float y)
    {
        if (m_Block.Lines.Count == 0)
        {
            return 0;
        }

        HitTestResult hit = m_Block.HitTestLine(LineAt(y), x);
        return m_Block.CodePointToCharacterIndex(hit.ClosestCodePointIndex);
    }

    /// <summary>The character under the point, or -1.</summary>
    public int CharacterAt(float x, float y)
    {
        if (m_Block.Lines.Count == 0 || x < 0)
        {
            return -1;
        }

        HitTestResult hit = m_Block.HitTestLine(LineAt(y), x);
        return hit.OverCodePointIndex < 0 ? -1 : m_Block.CodePointToCharacterIndex(hit.OverCodePointIndex);
    }

    public int LineAt(float y)
    {
        int line = 0;
        while (line + 1 < m_Block.Lines.Count && m_Block.Lines[line + 1].YCoord <= y)
        {
            line++;
        }

        return line;
    }

    private List<GlyphRun> MakeRuns()
    {
        var runs = new List<GlyphRun>();
        for (int line = 0; line < m_Block.Lines.Count; line++)
        {
            foreach (FontRun run in m_Block.Lines[line].Runs)
            {
                if (run.RunKind != FontRunKind.TrailingWhitespace && run.Glyphs.Length > 0)
                {
                    runs.Add(MakeRun(run, line));
                }
            }
        }

        return runs;
    }

    private GlyphRun MakeRun(FontRun run, int line)
    {
        var style = (SpanStyle)run.Style;
        using var font = new SKFont(run.Typeface, style.FontSize)
        {
            Edging = SKFontEdging.Antialias,
            Hinting = SKFontHinting.Slight,
            Subpixel = true,
            Embolden = style.IsBold,
            SkewX = style.FontItalic ? -0.2f : 0,
        };

        // RichTextKit positions glyphs from the block's corner; our runs count from their own start on the base line.
        float baseline = run.Line.YCoord + run.Line.BaseLine;
        var positions = new SKPoint[run.Glyphs.Length];
        for (int i = 0; i < positions.Length; i++)
        {
            SKPoint place = run.GlyphPositions[i];
            positions[i] = new SKPoint(place.X - run.XCoord, place.Y - baseline);
        }

        using var builder = new SKTextBlobBuilder();
        builder.AddPositionedRun(GlyphsOf(run, font), font, positions);
        SKTextBlob glyphs = builder.Build()!;
        return new GlyphRun(glyphs, glyphs.Bounds, line, run.XCoord, baseline, run.Width, style);
    }

    /// <summary>Fonts may show nothing for a character that they lack: a box tells that there is one.</summary>
    private static ReadOnlySpan<ushort> GlyphsOf(FontRun run, SKFont font)
    {
        Span<ushort> glyphs = run.Glyphs.AsSpan();
        for (int i = glyphs.IndexOf((ushort)0); i >= 0 && i < glyphs.Length; i++)
        {
            int character = run.CodePoints[run.Clusters[i] - run.Start];
            if (glyphs[i] == 0 && (character > char.MaxValue || !char.IsControl((char)character)))
            {
                glyphs[i] = font.GetGlyph('□');
            }
        }

        return glyphs;
    }
}

/// <summary>Glyphs of one look on one line. X counts from the line's start, the base line from the paragraph's top.</summary>
internal readonly record struct GlyphRun(SKTextBlob Glyphs, SKRect Bounds, int Line, float X, float Baseline, float Width, SpanStyle Style);
