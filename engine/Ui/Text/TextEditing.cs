namespace Engine.Ui;

/// <summary>
/// The caret, selection and composition that a label shows while it is edited. Positions are boundaries between characters.
/// </summary>
internal readonly record struct TextEditing(
    int Caret, int SelectionStart, int SelectionEnd, int ComposedStart, int ComposedEnd,
    bool ShowsCaret, Color CaretColor, Color SelectionColor);
