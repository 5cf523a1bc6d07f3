using System.Numerics;

namespace Engine.Ui;

/// <summary>
/// A label whose text may carry marks for weight, colour, size and links: &lt;b&gt;, &lt;color=#ff7a3d&gt;,
/// &lt;link="id"&gt; and more.
/// </summary>
public class RichText : TextGraphic
{
    [Stored("readsMarks")]
    private bool m_ReadsMarks = true;

    /// <summary>Off for a text from outside, which is to be shown as it is.</summary>
    public bool ReadsMarks
    {
        get => m_ReadsMarks;
        set
        {
            m_ReadsMarks = value;
            SetVerticesDirty();
        }
    }

    /// <summary>The text without its marks.</summary>
    public string ShownText => Layout.ShownText;

    /// <summary>In the order in which they stand in the text.</summary>
    public IReadOnlyList<LinkInfo> Links
    {
        get
        {
            var links = new List<LinkInfo>();
            foreach (PlacedParagraph placed in Layout.Paragraphs)
            {
                foreach ((string id, int idStart, int start, int length) in placed.Paragraph.Links)
                {
                    var link = new LinkInfo(this, id, placed.SourceStart + idStart, placed.Start + start, length);

                    // A link that reaches over a line end is one link.
                    if (links.Count > 0 && links[^1].IdStart == link.IdStart)
                    {
                        links[^1] = links[^1] with { TextLength = link.TextStart + length - links[^1].TextStart };
                    }
                    else
                    {
                        links.Add(link);
                    }
                }
            }

            return links;
        }
    }

    private protected override bool HasMarkup => m_ReadsMarks;

    /// <summary>The index of the link that is seen at a place on the screen, or -1.</summary>
    public int FindLink(Vector2 screenPosition)
    {
        int character = UiTransform.TryFromScreen(screenPosition, out Vector2 point) ? CharacterAt(point) : -1;
        return character < 0 ? -1 : Links.ToList().FindIndex(l => character >= l.TextStart && character < l.TextStart + l.TextLength);
    }
}
