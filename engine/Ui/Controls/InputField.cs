/*
 * Routes keys, typed text, pointer presses and drags into a TextEditor, which holds the working
 * text, caret and selection. After an edit, Take copies the editor's text into the field, Show
 * brings the text component and placeholder in line, and only then are listeners told. Editing
 * begins in OnSelect and ends in EndEdit, on deselection, on disabling or once the control stops
 * being interactable. In between, each late frame redraws the caret and keeps it in sight. Field
 * and editor must hold the same text, since caret positions of one index into the other.
 */
using System.Numerics;
using Engine.Input;

namespace Engine.Ui;

/// <summary>Takes typed text: with selection, clipboard and input methods.</summary>
public class InputField : Selectable, IDragTarget, IKeyTarget
{
    private const float BlinkSeconds = 0.55f;
    private const float DoubleClickSeconds = 0.4f;

    [Stored("textComponent")]
    private Text? m_TextComponent;

    [Stored("placeholder")]
    private Graphic? m_Placeholder;

    [Stored("text")]
    private string m_Text = "";

    /// <summary>
    /// Applied only as text comes in: lowering it leaves longer text as it is, and then nothing
    /// more fits.
    /// </summary>
    [Stored("characterLimit")]
    private int m_CharacterLimit;

    [Stored("isMultiLine")]
    private bool m_IsMultiLine;

    [Stored("caretColor")]
    private Color m_CaretColor = new(0.2f, 0.2f, 0.2f);

    [Stored("selectionColor")]
    private Color m_SelectionColor = new(0.66f, 0.81f, 1, 0.75f);

    [Stored("onValueChanged")]
    private TextEvent m_OnValueChanged = new();

    [Stored("onSubmit")]
    private TextEvent m_OnSubmitted = new();

    [Stored("onEndEdit")]
    private TextEvent m_OnEndEdit = new();

    private readonly TextEditor m_Editor = new();
    /// <summary>
    /// The text as it was when editing began, which Escape brings back.
    /// </summary>
    private string m_TextBefore = "";
    /// <summary>
    /// The input method's unfinished word. It is displayed at the caret but belongs neither to
    /// m_Text nor to the editor until it arrives as typed text.
    /// </summary>
    private string m_Composed = "";
    /// <summary>
    /// Counted from the start of m_Composed, so the editor's caret must be added to it.
    /// </summary>
    private int m_ComposedCaret;
    /// <summary>
    /// When Show last ran; the blinking counts from here, so the caret is lit right after each
    /// change.
    /// </summary>
    private float m_CaretMoved;
    /// <summary>
    /// Negative infinity makes the time since the last press infinite, so a first press can't pass
    /// for a double click.
    /// </summary>
    private float m_LastPress = float.NegativeInfinity;
    private Vector2 m_LastPressPosition;
    private bool m_HoldsWord;

    // A press only places the caret, so the field has no pressed look of its own.
    public InputField() => Colors.Pressed = Colors.Selected;

    /// <summary>Shows the text.</summary>
    public Text? TextComponent
    {
        get => m_TextComponent;
        set
        {
            m_TextComponent = value;
            Show();
        }
    }

    /// <summary>Seen while there is no text.</summary>
    public Graphic? Placeholder
    {
        get => m_Placeholder;
        set
        {
            m_Placeholder = value;
            Show();
        }
    }

    public string Text { get => m_Text; set => SetText(value, notify: true); }

    /// <summary>0: none.</summary>
    public int CharacterLimit { get => m_CharacterLimit; set => m_CharacterLimit = value; }

    /// <summary>The enter key then starts a line instead of submitting.</summary>
    public bool IsMultiLine { get => m_IsMultiLine; set => m_IsMultiLine = value; }

    public Color CaretColor { get => m_CaretColor; set => m_CaretColor = value; }

    public Color SelectionColor { get => m_SelectionColor; set => m_SelectionColor = value; }

    public bool IsFocused { get; private set; }

    public TextEvent OnValueChanged => m_OnValueChanged;

    /// <summary>The enter key was pressed; the field keeps the keyboard.</summary>
    public TextEvent OnSubmitted => m_OnSubmitted;

    /// <summary>The field has lost the keyboard.</summary>
    public TextEvent OnEndEdit => m_OnEndEdit;

    public void SetText(string? text, bool notify)
    {
        // Null counts as empty. The new text replaces all of the old, so the whole limit is
        // available to it.
        text = Accepted(text ?? "", room: m_CharacterLimit > 0 ? m_CharacterLimit : int.MaxValue);
        // The editor comes first, because Take copies from it.
        m_Editor.Reset(text);
        Take(notify);
    }

    /// <summary>Gives the field the keyboard.</summary>
    public void Focus()
    {
        Loop.Ui.Selection.Select(Owner);

        // It may have been selected at a time when it took no text.
        if (!IsFocused && IsActiveAndEnabled && Loop.Ui.Selection.Selected == Owner)
        {
            OnSelect();
        }
    }

    public override void OnSelect()
    {
        base.OnSelect();
        // The field can thus be selected without being focused; Focus makes up for that later.
        if (!IsInteractable())
        {
            return;
        }

        IsFocused = true;
        m_TextBefore = m_Text;
        m_Editor.Reset(m_Text);
        // Typing then replaces the whole text. A pointer press undoes this by placing the caret
        // afterwards.
        m_Editor.SelectAll();
        Show();
    }

    public override void OnDeselect()
    {
        base.OnDeselect();
        EndEdit();
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        if (!IsInteractable() || pointer.Button != PointerButton.Primary || !m_TextComponent.IsAlive())
        {
            base.OnPointerDown(pointer);
            return;
        }

        // Focusing scrolls to the end of the text: restore the scroll, so that the pressed character stays under the pointer.
        bool wasFocused = IsFocused;
        int boundary = m_TextComponent.BoundaryAt(m_TextComponent.UiTransform.FromScreen(pointer.Position));
        Vector2 scroll = m_TextComponent.Scroll;
        // This and Focus may run OnSelect, which selects everything, so the caret or word is set
        // only after them.
        base.OnPointerDown(pointer);
        Focus();
        m_TextComponent.Scroll = scroll;
        // The press that gives focus only starts the count; a second one within 0.4 seconds and
        // near enough selects the word.
        m_HoldsWord = wasFocused && Time.UnscaledNow - m_LastPress < DoubleClickSeconds
            && Vector2.Distance(pointer.Position, m_LastPressPosition) <= Loop.Ui.Tremble;
        if (m_HoldsWord)
        {
            m_Editor.SelectWord(boundary);
        }
        else
        {
            // Shift extends a selection only in a field that already had focus; otherwise it would
            // start from the one OnSelect just made.
            m_Editor.MoveTo(boundary, selects: wasFocused && Loop.Input.IsHeld(Key.Shift));
        }

        (m_LastPress, m_LastPressPosition) = (Time.UnscaledNow, pointer.Position);
        Show();
    }

    /// <summary>
    /// Nothing to prepare: the press has already placed the caret from which OnDrag selects.
    /// </summary>
    public void OnDragBegin(PointerEvent pointer)
    {
    }

    public void OnDrag(PointerEvent pointer)
    {
        // A slight movement after a double click doesn't undo the word selection.
        if (IsFocused && m_TextComponent.IsAlive() && (pointer.HasMoved || !m_HoldsWord)
            && m_TextComponent.UiTransform.TryFromScreen(pointer.Position, out Vector2 point))
        {
            m_Editor.MoveTo(m_TextComponent.BoundaryAt(point), selects: true);
            Show();
        }
    }

    public void OnDragEnd(PointerEvent pointer)
    {
    }

    public bool OnKey(in InputEvent input)
    {
        if (!IsFocused || !IsInteractable())
        {
            return false;
        }

        switch (input.Kind)
        {
            case InputEventKind.Composition:
                // A composed word replaces the selection, as typed text does. Empty compositions
                // leave the selection alone.
                if (input.Text.Length > 0 && m_Editor.HasSelection)
                {
                    m_Editor.Delete(forward: true, byWord: false);
                    Take(notify: true);
                }

                (m_Composed, m_ComposedCaret) = (input.Text, input.Caret);
                Show();
                return true;
            case InputEventKind.Text:
                // Cleared before the insertion, or Show would display the unfinished word beside
                // the final one.
                m_Composed = "";
                Insert(input.Text);
                return true;
            default:
                // While a word is being composed, the keys are the input method's.
                return m_Composed.Length > 0 || Press(input);
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // The stored text can be set without SetText; unless the editor is given it here, the next
        // Take would overwrite it with the editor's own.
        m_Editor.Reset(m_Text);
        Show();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        EndEdit();
    }

    protected override void OnLateFrame()
    {
        // Checked each frame, so editing ends even when the control becomes non-interactable
        // without being deselected.
        if (!IsInteractable())
        {
            EndEdit();
        }
        else if (IsFocused)
        {
            ShowEditing();
        }
    }

    private bool Press(in InputEvent input)
    {
        (Key key, KeyModifiers modifiers) = (input.Key, input.Modifiers);
        bool selects = (modifiers & KeyModifiers.Shift) != 0;
        // Control serves both here and for commands; the key decides which of the two matters.
        bool byWord = (modifiers & (KeyModifiers.Control | KeyModifiers.Alt)) != 0;
        bool isCommand = (modifiers & (KeyModifiers.Control | KeyModifiers.Command)) != 0;
        switch (key)
        {
            case Key.Tab:
                // Left unhandled, so that the caller can use it.
                return false;
            case Key.Enter when !m_IsMultiLine:
                // Holding the key down submits once, yet its repeats still count as handled.
                if (!input.IsRepeat)
                {
                    m_OnSubmitted.Invoke(m_Text);
                }

                return true;
            case Key.Enter:
                Insert("\n");
                return true;
            case Key.Escape:
                // The text is restored before the selection is given up, so that an end of editing
                // reports the restored text.
                SetText(m_TextBefore, notify: true);
                Loop.Ui.Selection.Select(null);
                return true;
            case Key.Left:
                m_Editor.Move(forward: false, byWord, selects);
                break;
            case Key.Right:
                m_Editor.Move(forward: true, byWord, selects);
                break;
            case Key.Up or Key.Down when m_TextComponent.IsAlive():
                MoveByLine(key == Key.Up ? 1 : -1, selects);
                break;
            case Key.Home:
                m_Editor.MoveToLineEnd(forward: false, selects);
                break;
            case Key.End:
                m_Editor.MoveToLineEnd(forward: true, selects);
                break;
            case Key.Backspace:
                m_Editor.Delete(forward: false, byWord);
                break;
            case Key.Delete:
                m_Editor.Delete(forward: true, byWord);
                break;
            case Key.A when isCommand:
                m_Editor.SelectAll();
                break;
            // Without a selection this case doesn't match, and the clipboard keeps its content.
            case Key.C or Key.X when isCommand && m_Editor.HasSelection:
                Clipboard.Text = m_Editor.SelectedText;
                if (key == Key.X)
                {
                    m_Editor.Delete(forward: true, byWord: false);
                }

                break;
            case Key.V when isCommand:
                Insert(Clipboard.Text);
                break;
        }

        // Keys without a case get here too and count as handled. Listeners hear of it only if the
        // text differs, so caret moves merely refresh the display.
        Take(notify: true);
        return true;
    }

    private void MoveByLine(int up, bool selects)
    {
        Rect caret = m_TextComponent!.CaretAt(m_Editor.Caret);
        // Probes one line height from the caret's middle; y grows upwards, so with a height of 20
        // and a middle at 100, moving up probes at 120.
        int place = m_TextComponent.BoundaryAt(new Vector2(caret.X, caret.Center.Y + (up * caret.Height)));

        // Moving past the first or last line goes to the start or end of the text.
        bool hasLine = m_TextComponent.CaretAt(place).Y != caret.Y;
        m_Editor.MoveTo(hasLine ? place : up > 0 ? 0 : m_Text.Length, selects);
    }

    private void Insert(string text)
    {
        // Selected text is about to be replaced, so it doesn't count: with a limit of 10 and 8
        // characters, 3 of them selected, there is room for 5.
        int room = m_CharacterLimit > 0 ? m_CharacterLimit - (m_Text.Length - m_Editor.SelectedText.Length) : int.MaxValue;
        m_Editor.Insert(Accepted(text, Math.Max(0, room)));
        Take(notify: true);
    }

    private string Accepted(string text, int room)
    {
        // Pairs go first, so that one line break doesn't become two.
        text = text.Replace("\r\n", "\n").Replace('\r', '\n');
        // Tabs are dropped too, and in a single line also line breaks, so "a\nb" becomes "ab".
        text = string.Concat(text.Where(c => !char.IsControl(c) || (c == '\n' && m_IsMultiLine)));
        if (text.Length <= room)
        {
            return text;
        }

        // Don't cut a surrogate pair in half.
        return text[..(room > 0 && char.IsHighSurrogate(text[room - 1]) ? room - 1 : room)];
    }

    /// <summary>Copies the editor's text into the field.</summary>
    private void Take(bool notify)
    {
        // Compared before the field is overwritten; afterwards the two are equal.
        bool hasChanged = m_Text != m_Editor.Text;
        m_Text = m_Editor.Text;
        Show();
        if (hasChanged && notify)
        {
            m_OnValueChanged.Invoke(m_Text);
        }
    }

    private void EndEdit()
    {
        // Several paths lead here, and this check lets only the first one raise the event.
        if (!IsFocused)
        {
            return;
        }

        // Cleared before Show, which then removes caret, selection and scroll, and before the
        // event, so that a listener can't end the same edit twice.
        IsFocused = false;
        m_Composed = "";
        Loop.Input.TextCaret = null;
        Show();
        m_OnEndEdit.Invoke(m_Text);
    }

    private void Show()
    {
        if (m_TextComponent.IsAlive())
        {
            // Set at each refresh, so other values given to the text component don't last.
            m_TextComponent.IsCutOff = true;
            m_TextComponent.Wraps = m_IsMultiLine;
            // With "abcd", the caret at 2 and "xy" being composed, "abxycd" is displayed while
            // m_Text stays "abcd".
            m_TextComponent.Text = m_Composed.Length == 0 ? m_Text : m_Text.Insert(m_Editor.Caret, m_Composed);
            m_CaretMoved = Time.UnscaledNow;
            if (IsFocused)
            {
                ShowEditing();
            }
            else
            {
                m_TextComponent.Editing = null;
                m_TextComponent.Scroll = default;
            }
        }

        if (m_Placeholder.IsAlive())
        {
            m_Placeholder.Enabled = m_Text.Length == 0 && m_Composed.Length == 0;
        }
    }

    private void ShowEditing()
    {
        if (!m_TextComponent.IsAlive())
        {
            return;
        }

        int caret = m_Editor.Caret + (m_Composed.Length > 0 ? m_ComposedCaret : 0);
        // Lit for the first 0.55 of every 1.1 seconds: dark 0.8 seconds after a change, lit again
        // at 1.3.
        bool isLit = (Time.UnscaledNow - m_CaretMoved) % (2 * BlinkSeconds) < BlinkSeconds;
        KeepInSight(m_TextComponent.CaretAt(caret));
        m_TextComponent.Editing = new TextEditing(
            caret, m_Editor.SelectionStart, m_Editor.SelectionEnd, m_Editor.Caret, m_Editor.Caret + m_Composed.Length,
            isLit, m_CaretColor, m_SelectionColor);

        // Asked for anew, since KeepInSight may have scrolled the text and moved the caret.
        Rect place = m_TextComponent.CaretAt(caret);
        Vector2 from = m_TextComponent.UiTransform.ToScreen(place.Min), to = m_TextComponent.UiTransform.ToScreen(place.Min + place.Size);
        Loop.Input.TextCaret = new Rect(from.X, from.Y, to.X - from.X, to.Y - from.Y);
    }

    private void KeepInSight(Rect caret)
    {
        Rect view = m_TextComponent!.UiTransform.Rect;
        Vector2 scroll = m_TextComponent.Scroll;
        if (m_IsMultiLine)
        {
            // A caret above the view lowers the scroll, one below raises it, by just the overhang;
            // a caret already in sight changes nothing.
            scroll.Y -= Math.Max(0, caret.YMax - view.YMax) + Math.Min(0, caret.Y - view.Y);
            scroll.Y = Math.Clamp(scroll.Y, 0, Math.Max(0, m_TextComponent.Layout.Height - view.Height));
        }
        else
        {
            scroll.X -= Math.Max(0, caret.X + 2 - view.XMax) + Math.Min(0, caret.X - view.X);
            // Runs from zero down to minus the overhang, so no gap opens after the text: a width
            // of 110 in a view of 100 allows -12 to 0. Text that fits stays at 0.
            scroll.X = Math.Clamp(scroll.X, -Math.Max(0, m_TextComponent.Layout.Width + 2 - view.Width), 0);
        }

        m_TextComponent.Scroll = scroll;
    }

    /// <summary>Gets the field's text.</summary>
    public class TextEvent : EngineEvent<string>;
}
