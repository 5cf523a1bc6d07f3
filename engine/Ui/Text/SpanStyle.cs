using Topten.RichTextKit;

namespace Engine.Ui;

/// <summary>How a stretch of text looks; what it doesn't say comes from the label.</summary>
internal sealed class SpanStyle : Style
{
    /// <summary>None: the label's.</summary>
    public Color? Color { get; init; }

    public bool IsBold { get; init; }
}
