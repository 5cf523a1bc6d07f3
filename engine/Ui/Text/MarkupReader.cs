using System.Globalization;
using Topten.RichTextKit;

namespace Engine.Ui;

/// <summary>
/// Reads &lt;b&gt;, &lt;i&gt;, &lt;u&gt;, &lt;s&gt;, &lt;color=#rrggbb&gt;, &lt;size=20&gt; and &lt;link="id"&gt;, each closed by its
/// name after a slash. Whatever else stands in angle brackets is text. Open tags reach over line ends.
/// </summary>
internal sealed class MarkupReader(TextSettings settings)
{
    private readonly List<(string Name, string Value, int ValueStart)> m_Open = [];
    private SpanStyle? m_Style;

    /// <summary>Whether a line that starts here looks as it would on its own.</summary>
    public bool IsPlain => m_Open.Count == 0;

    /// <param name="source">The text of one line.</param>
    /// <param name="addText">Gets each stretch of one look.</param>
    /// <param name="addLink">
    /// Gets a link's id, its start in the line's source, and the shown characters from a first to before a last.
    /// </param>
    public void Read(string source, Action<string, SpanStyle> addText, Action<string, int, int, int> addLink)
    {
        int shown = 0, textStart = 0;
        int linkStart = 0;
        for (int i = 0; settings.HasMarkup && i < source.Length; i++)
        {
            if (source[i] != '<' || ReadTag(source, i) is not { } tag)
            {
                continue;
            }

            Flush(i);
            if (tag.IsClosing)
            {
                int open = m_Open.FindLastIndex(t => t.Name == tag.Name);
                if (tag.Name == "link")
                {
                    addLink(m_Open[open].Value, m_Open[open].ValueStart, linkStart, shown);
                }

                m_Open.RemoveAt(open);
            }
            else
            {
                m_Open.Add((tag.Name, tag.Value, tag.ValueStart));
                linkStart = tag.Name == "link" ? shown : linkStart;
            }

            m_Style = null;
            i = tag.End - 1;
            textStart = tag.End;
        }

        Flush(source.Length);
        if (m_Open.FindLast(t => t.Name == "link") is { Name: not null } unclosed)
        {
            addLink(unclosed.Value, unclosed.ValueStart, linkStart, shown);
        }

        // The next line counts from its own start.
        for (int i = 0; i < m_Open.Count; i++)
        {
            m_Open[i] = m_Open[i] with { ValueStart = m_Open[i].ValueStart - source.Length - 1 };
        }

        void Flush(int end)
        {
            if (end > textStart)
            {
                addText(source[textStart..end], m_Style ??= MakeStyle());
                shown += end - textStart;
            }
        }
    }

    private (string Name, string Value, int ValueStart, int End, bool IsClosing)? ReadTag(string source, int start)
    {
        int end = source.IndexOf('>', start);
        if (end < 0)
        {
            return null;
        }

        if (source[start + 1] == '/')
        {
            string closed = source[(start + 2)..end];
            return m_Open.Exists(t => t.Name == closed) ? (closed, "", 0, end + 1, true) : null;
        }

        string tag = source[(start + 1)..end];
        int equals = tag.IndexOf('=');
        string name = equals < 0 ? tag : tag[..equals];
        string value = equals < 0 ? "" : tag[(equals + 1)..];
        int valueStart = start + 2 + equals;
        if (value is ['"', .. var quoted, '"'])
        {
            value = quoted;
            valueStart++;
        }

        bool isKnown = name switch
        {
            "b" or "i" or "u" or "s" => equals < 0,
            "link" => equals >= 0,
            "color" => Color.TryParse(value, out _),
            "size" => TryReadSize(value, out _),
            _ => false,
        };
        return isKnown ? (name, value, valueStart, end + 1, false) : null;
    }

    private SpanStyle MakeStyle()
    {
        float size = settings.Size;
        Color? color = null;
        foreach ((string name, string value, _) in m_Open)
        {
            if (name == "size" && TryReadSize(value, out float wanted))
            {
                size = wanted;
            }
            else if (name == "color" && Color.TryParse(value, out Color tagged))
            {
                color = tagged;
            }
        }

        return new SpanStyle
        {
            FontFamily = "",
            FontSize = size,
            LineHeight = settings.LineSpacing,
            IsBold = settings.Style.HasFlag(FontStyle.Bold) || IsOpen("b"),
            FontItalic = settings.Style.HasFlag(FontStyle.Italic) || IsOpen("i"),
            Underline = IsOpen("u") ? UnderlineStyle.Solid : UnderlineStyle.None,
            StrikeThrough = IsOpen("s") ? StrikeThroughStyle.Solid : StrikeThroughStyle.None,
            Color = color,
        };
    }

    private bool IsOpen(string name) => m_Open.Exists(t => t.Name == name);

    private static bool TryReadSize(string value, out float size) =>
        float.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out size) && size is > 0 and < 1000;
}
