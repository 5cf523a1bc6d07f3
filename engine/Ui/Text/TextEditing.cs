namespace Engine.Ui;

/// <summary>What a label shows of somebody typing into it. Places are boundaries between its characters.</summary>
internal readonly record struct TextEditing(
    int Caret, int SelectionStart, int SelectionEnd, int ComposedStart, int ComposedEnd,
    bool ShowsCaret, Color CaretColor, Color SelectionColor);
