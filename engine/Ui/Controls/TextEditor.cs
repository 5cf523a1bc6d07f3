/*
 * Edits a string through two indexes, the caret and an anchor, with the selection being what lies
 * between them. Movement computes a new index and hands it to MoveTo, which clamps it and either
 * drags the anchor along or leaves it to extend the selection. Insert replaces the selection, and
 * Delete is built from both: it selects by moving, then inserts nothing.
 */
using System.Globalization;

namespace Engine.Ui;

/// <summary>A text with a caret and a selection. It moves by what a person takes for one character.</summary>
internal sealed class TextEditor
{
    /// <summary>
    /// The end of the selection that stays put while the caret moves, so it may lie on either side.
    /// Both must stay within 0 to Text.Length, or slicing SelectedText throws.
    /// </summary>
    private int m_Anchor;

    public string Text { get; private set; } = "";

    public int Caret { get; private set; }

    public int SelectionStart => Math.Min(m_Anchor, Caret);

    public int SelectionEnd => Math.Max(m_Anchor, Caret);

    public bool HasSelection => m_Anchor != Caret;

    public string SelectedText => Text[SelectionStart..SelectionEnd];

    /// <summary>The caret goes to the end, unless the text is the same.</summary>
    public void Reset(string text)
    {
        if (Text != text)
        {
            Text = text;
            m_Anchor = Caret = text.Length;
        }
    }

    public void SelectAll()
    {
        m_Anchor = 0;
        Caret = Text.Length;
    }

    /// <summary>
    /// Grows both ways from the place over characters of one kind: in "ab cd", place 1 selects 0 to
    /// 2. In an empty text neither loop looks at a character.
    /// </summary>
    public void SelectWord(int place)
    {
        place = Math.Clamp(place, 0, Text.Length);
        m_Anchor = place;
        Caret = place;
        while (m_Anchor > 0 && IsSameKind(m_Anchor - 1, place))
        {
            m_Anchor--;
        }

        while (Caret < Text.Length && IsSameKind(Caret, place))
        {
            Caret++;
        }
    }

    public void MoveTo(int place, bool selects)
    {
        Caret = Math.Clamp(place, 0, Text.Length);
        if (!selects)
        {
            m_Anchor = Caret;
        }
    }

    public void Move(bool forward, bool byWord, bool selects)
    {
        // A plain step by character only collapses the selection to the edge on that side. A step
        // by word goes on from the caret instead.
        if (HasSelection && !selects && !byWord)
        {
            MoveTo(forward ? SelectionEnd : SelectionStart, selects: false);
            return;
        }

        MoveTo(byWord ? NextWord(forward) : NextCharacter(forward), selects);
    }

    public void MoveToLineEnd(bool forward, bool selects)
    {
        // Backward, the search starts before the caret, and a miss gives -1 + 1 = 0. In "ab\ncd"
        // with the caret at 4, it finds 2 and goes to 3. The Math.Min below keeps a caret at 0
        // from jumping past a line break at index 0.
        int end = forward ? Text.IndexOf('\n', Caret) : Text.LastIndexOf('\n', Math.Max(0, Caret - 1)) + 1;
        MoveTo(end < 0 ? Text.Length : Math.Min(end, forward ? Text.Length : Caret), selects);
    }

    public void Insert(string text)
    {
        int start = SelectionStart;
        Text = Text.Remove(start, SelectionEnd - start).Insert(start, text);
        m_Anchor = Caret = start + text.Length;
    }

    /// <summary>Deletes the selection, or else what lies beside the caret.</summary>
    public void Delete(bool forward, bool byWord)
    {
        if (!HasSelection)
        {
            // At the edge of the text this selects nothing, so the insertion below changes
            // nothing.
            Move(forward, byWord, selects: true);
        }

        Insert("");
    }

    private int NextCharacter(bool forward)
    {
        if (forward)
        {
            return Caret + StringInfo.GetNextTextElementLength(Text, Caret);
        }

        // Text elements can only be found from the front, so everything before the caret is parsed
        // and the last start taken. A letter with a combining accent is crossed in one step.
        int[] starts = StringInfo.ParseCombiningCharacters(Text[..Caret]);
        return starts.Length == 0 ? 0 : starts[^1];
    }

    /// <summary>
    /// Skips white space, then one run of a single kind. In "ab  cd", going forward from 2 skips to
    /// 4 and ends at 6; going backward from 6 ends at 4.
    /// </summary>
    private int NextWord(bool forward)
    {
        int step = forward ? 1 : -1;
        int place = Caret;
        while (Beside(place) is { } space && char.IsWhiteSpace(space))
        {
            place += step;
        }

        if (Beside(place) is not { } first)
        {
            return place;
        }

        while (Beside(place) is { } next && KindOf(next) == KindOf(first))
        {
            place += step;
        }

        return place;

        char? Beside(int at) => forward ? (at < Text.Length ? Text[at] : null) : (at > 0 ? Text[at - 1] : null);
    }

    private bool IsSameKind(int character, int place)
    {
        // At the end of the text there is no character at the place, so the one before it decides.
        int reference = place < Text.Length ? place : place - 1;
        return KindOf(Text[character]) == KindOf(Text[reference]);
    }

    /// <summary>
    /// The arms are tried in order. Surrogates are kept out of kind 1 and fall through to 3, so
    /// both halves of a pair share a kind and a run does not split them.
    /// </summary>
    private static int KindOf(char c) => c switch
    {
        _ when char.IsWhiteSpace(c) => 0,
        _ when !char.IsLetterOrDigit(c) && !char.IsSurrogate(c) => 1,

        // Chinese stands beside foreign words without a space.
        < '\u2E80' => 2,
        _ => 3,
    };
}
