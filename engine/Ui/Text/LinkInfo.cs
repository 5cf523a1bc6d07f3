namespace Engine.Ui;

/// <summary>A link of a rich-text label.</summary>
/// <param name="Label">The label that shows it.</param>
/// <param name="Id">What the link's tag names.</param>
/// <param name="IdStart">Where the id begins in the label's source text.</param>
/// <param name="TextStart">The first character of the link among those that are shown.</param>
/// <param name="TextLength">How many characters are shown as the link.</param>
public readonly record struct LinkInfo(RichText Label, string Id, int IdStart, int TextStart, int TextLength)
{
    public int IdLength => Id.Length;

    /// <summary>The same for equal ids, in every run of the app.</summary>
    public int IdHash
    {
        get
        {
            uint hash = 2166136261;
            foreach (char c in Id)
            {
                hash = (hash ^ c) * 16777619;
            }

            return (int)hash;
        }
    }

    public string Text => Label.ShownText.Substring(TextStart, TextLength);
}
