namespace Engine.Ui;

/// <summary>
/// A label's text as lines on the screen, from its top left corner down. Paragraphs that stay the same from one text
/// to the next are kept, so that a long log costs no more than its new lines.
/// </summary>
internal sealed class TextLayout
{
    private readonly List<PlacedParagraph> m_Paragraphs = [];
    private Dictionary<string, Paragraph> m_Known = [];
    private Dictionary<string, Paragraph> m_KnownBefore = [];
    private string? m_Source;
    private TextSettings m_Settings;
    private string? m_ShownText;

    public IReadOnlyList<PlacedParagraph> Paragraphs => m_Paragraphs;

    public float Width { get; private set; }

    public float Height { get; private set; }

    public bool HasLostFont => m_Settings.Font is { IsDestroyed: true };

    public bool IsSingleLine => m_Paragraphs is [{ Paragraph.LineCount: 1 }];

    /// <summary>What is shown, without markup.</summary>
    public string ShownText => m_ShownText ??= string.Join('\n', m_Paragraphs.Select(p => p.Paragraph.Text));

    public void Update(string source, in TextSettings settings)
    {
        if (m_Source == source && m_Settings == settings)
        {
            return;
        }

        if (m_Settings != settings)
        {
            m_Known.Clear();
        }

        (m_Known, m_KnownBefore) = (m_KnownBefore, m_Known);
        m_Source = source;
        m_Settings = settings;
        m_ShownText = null;
        m_Paragraphs.Clear();
        Width = Height = 0;

        var markup = new MarkupReader(settings);
        int shown = 0;
        for (int start = 0; start <= source.Length;)
        {
            int end = source.IndexOf('\n', start);
            end = end < 0 ? source.Length : end;
            Paragraph paragraph = Find(source.AsSpan(start, end - start), markup);
            m_Paragraphs.Add(new PlacedParagraph(paragraph, Height, shown, start));
            Width = Math.Max(Width, paragraph.Width);
            Height += paragraph.Height;
            shown += paragraph.Text.Length + 1;
            start = end + 1;
        }

        m_KnownBefore.Clear();
    }

    /// <summary>The paragraph that a shown character belongs to; a line end belongs to the one before it.</summary>
    public PlacedParagraph ParagraphOf(int character)
    {
        int index = m_Paragraphs.FindLastIndex(p => p.Start <= character);
        return m_Paragraphs[Math.Max(0, index)];
    }

    public PlacedParagraph ParagraphAt(float y)
    {
        int index = m_Paragraphs.FindLastIndex(p => p.Top <= y);
        return m_Paragraphs[Math.Max(0, index)];
    }

    private Paragraph Find(ReadOnlySpan<char> line, MarkupReader markup)
    {
        // Within an open tag a line looks different than it does elsewhere.
        if (!markup.IsPlain)
        {
            return new Paragraph(line.ToString(), markup, m_Settings);
        }

        Dictionary<string, Paragraph>.AlternateLookup<ReadOnlySpan<char>> known = m_Known.GetAlternateLookup<ReadOnlySpan<char>>();
        if (known.TryGetValue(line, out Paragraph? paragraph))
        {
            return paragraph;
        }

        if (!m_KnownBefore.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(line, out paragraph))
        {
            paragraph = new Paragraph(line.ToString(), markup, m_Settings);
            if (!markup.IsPlain)
            {
                return paragraph;
            }
        }

        known[line] = paragraph;
        return paragraph;
    }
}

/// <summary>A paragraph in its label.</summary>
/// <param name="Paragraph">Which one; equal lines share it.</param>
/// <param name="Top">From the text's top.</param>
/// <param name="Start">Its first character among those that are shown.</param>
/// <param name="SourceStart">Its first character in the source text.</param>
internal readonly record struct PlacedParagraph(Paragraph Paragraph, float Top, int Start, int SourceStart);
