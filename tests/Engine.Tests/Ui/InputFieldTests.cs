/*
 * Checks an editable text field: keys, typed text, input method composition, pointer selection,
 * focus, and the events it raises. The constructor builds a field with a text and a placeholder on
 * a UiStage and runs one frame, so that each test starts from a field that is laid out, empty and
 * not focused. The tests then send input through the stage and compare the text, the caret
 * rectangle or the log. xUnit makes a new instance for each case, so no state passes between them.
 */
using Engine.Input;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class InputFieldTests : IDisposable
{
    private readonly UiStage m_Stage = new();
    private readonly InputField m_Field;
    /// <summary>
    /// Holds changes as the bare text, submissions and ends with a prefix, all in one list, so that
    /// the order between the three events is checked too.
    /// </summary>
    private readonly List<string> m_Log = [];

    public InputFieldTests()
    {
        // The field covers x 0 to 100 and y 100 to 130; clicks at y 110 or 115 meet it, and those
        // at y 10 miss it.
        m_Field = m_Stage.Add<Image>("field", new Rect(0, 100, 100, 30)).Owner.AddComponent<InputField>();
        m_Field.TextComponent = m_Stage.Add<Text>("text", new Rect(5, 0, 90, 30), m_Field);
        m_Field.Placeholder = m_Stage.Add<Text>("placeholder", new Rect(5, 0, 90, 30), m_Field);
        m_Field.TextComponent.FontSize = 20;
        m_Field.OnValueChanged.AddListener(text => m_Log.Add(text));
        m_Field.OnSubmitted.AddListener(text => m_Log.Add("submit " + text));
        m_Field.OnEndEdit.AddListener(text => m_Log.Add("end " + text));
        m_Stage.Frame();
    }

    public void Dispose() => m_Stage.Dispose();

    // Keys by name, "+" for shift and "^" for control before them; anything else is typed.
    [Theory]
    [InlineData("ab|Left|c", "acb")]
    [InlineData("a😀👨‍👩‍👧|Backspace|Backspace|b", "ab")]
    [InlineData("one two|^Backspace|x", "one x")]
    [InlineData("one two|^Left|^Left|Delete|Ö", "Öne two")]
    [InlineData("小鸡baby|^Backspace|x", "小鸡x")]
    [InlineData("abc|+Left|+Left|x", "ax")]
    [InlineData("abc|Home|+End|Delete", "")]
    [InlineData("abc|^A|^C|End|^V|^V", "abcabcabc")]
    [InlineData("abc|^A|^X|x|^V", "xabc")]
    [InlineData("abc|Up|x|Down|y", "xabcy")]
    [InlineData("a\r\nb\tc", "abc")]
    public void KeysEditTheText(string steps, string expected)
    {
        m_Field.Focus();
        foreach (string step in steps.Split('|'))
        {
            KeyModifiers modifiers = step.StartsWith('+') ? KeyModifiers.Shift
                : step.StartsWith('^') ? KeyModifiers.Control
                : KeyModifiers.None;
            string name = step.TrimStart('+', '^');
            // A step is a key only if it parses as one and begins with a capital. "Left" is a key,
            // "x" is typed, and "Ö" is typed because no key has that name. A digit would parse as
            // an enum number, which the capital rules out. An empty name fails to parse before
            // name[0] is read.
            m_Stage.Send(step.Length > 0 && Enum.TryParse(name, out Key key) && char.IsUpper(name[0])
                ? InputEvent.KeyDown(key, modifiers)
                : InputEvent.Typed(step));
        }

        Assert.Equal(expected, m_Field.Text);
    }

    [Fact]
    public void TellsEachChangeTheSubmissionAndTheEnd()
    {
        m_Field.CharacterLimit = 3;
        m_Stage.Click(10, 110);
        // With room for three characters, "好吗呢" is cut to "好吗" after "你".
        m_Stage.Send(InputEvent.Typed("你"), InputEvent.Typed("好吗呢"), InputEvent.KeyDown(Key.Enter));
        m_Stage.Click(10, 10);
        Assert.Equal(["你", "你好吗", "submit 你好吗", "end 你好吗"], m_Log);
        Assert.False(m_Field.IsFocused);

        m_Log.Clear();
        m_Field.Focus();
        m_Stage.Send(InputEvent.KeyDown(Key.Backspace), InputEvent.KeyDown(Key.Escape));
        // Focus selects the whole text, so a single Backspace empties it. Escape then brings back
        // the text from before the edit, which counts as a change, and ends the edit.
        Assert.Equal(["", "你好吗", "end 你好吗"], m_Log);
    }

    [Theory]
    [InlineData("field")]
    [InlineData("canvas")]
    [InlineData("component")]
    [InlineData("interactable")]
    public void AFieldSwitchedOffWhileFocusedTakesClicksAndTextAgain(string what)
    {
        // Four ways to switch the field off: its object, the canvas above it, the component, or
        // only its reaction to input.
        Action<bool> setOn = what switch
        {
            "field" => m_Field.Owner.SetActive,
            "canvas" => m_Stage.Canvas.Owner.SetActive,
            "component" => on => m_Field.Enabled = on,
            _ => on => m_Field.Interactable = on,
        };
        m_Stage.Click(10, 110);
        setOn(false);
        m_Stage.Send(InputEvent.Typed("a"));
        Assert.Null(m_Stage.Loop.Input.TextCaret);

        setOn(true);
        m_Stage.Click(10, 110);
        m_Stage.Send(InputEvent.Typed("b"));
        // Switching off ended the edit with an empty text and the "a" went nowhere; only the "b"
        // typed after the second click arrives.
        Assert.Equal(["end ", "b"], m_Log);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AControlThatWasHiddenShowsThatItIsSelectedAgain(bool whileHidden)
    {
        m_Field.Colors.Selected = new Color(1, 0, 0);
        m_Stage.Loop.Ui.Selection.Select(m_Field.Owner);
        m_Field.Owner.SetActive(false);
        // With whileHidden the field stays hidden during the second Select; otherwise it is shown
        // again before it.
        m_Field.Owner.SetActive(!whileHidden);
        m_Stage.Loop.Ui.Selection.Select(m_Field.Owner);
        m_Field.Owner.SetActive(true);
        // A whole second gives the change of colour time to finish before the pixel is read.
        m_Stage.Frame(seconds: 1);
        m_Stage.Paint();
        Assert.Equal(("#ff0000", true), (m_Stage.Pixel(2, 102), m_Field.IsFocused));
    }

    [Fact]
    public void AnInputMethodComposesWithinTheText()
    {
        m_Field.Text = "我们";
        m_Field.Focus();
        // Focus has selected everything: Left goes to the start, and two Rights bring the caret
        // behind both characters, where the composition begins.
        m_Stage.Send(
            InputEvent.KeyDown(Key.Left), InputEvent.KeyDown(Key.Right), InputEvent.KeyDown(Key.Right), InputEvent.Composing("ni hao", 2));
        // The composition shows in the text component only; the field's own Text stays as it was
        // until the input method types its result.
        Assert.Equal(("我们ni hao", "我们"), (m_Field.TextComponent!.Text, m_Field.Text));
        Rect first = m_Stage.Loop.Input.TextCaret!.Value;

        // The keys belong to the input method until it is done.
        m_Stage.Send(InputEvent.KeyDown(Key.Backspace), InputEvent.Composing("ni hao", 6));
        Assert.True(m_Stage.Loop.Input.TextCaret!.Value.X > first.X);
        m_Stage.Send(InputEvent.Composing("", 0), InputEvent.Typed("你好"));
        Assert.Equal("我们你好", m_Field.Text);

        m_Stage.Loop.Ui.Selection.Select(null);
        Assert.Null(m_Stage.Loop.Input.TextCaret);
    }

    [Fact]
    public void ADoubleClickChoosesAWordThoughTheHandTrembles()
    {
        m_Field.Text = "小鸡 ab";
        // This click and the press two units further on make the double click. The small move
        // before the release must not turn the chosen word into a dragged selection, so "x"
        // replaces all of "小鸡".
        m_Stage.Click(10, 115);
        m_Stage.Press(12, 115);
        m_Stage.Move(16, 116);
        m_Stage.Release(16, 116);
        m_Stage.Send(InputEvent.Typed("x"));
        Assert.Equal("x ab", m_Field.Text);

        // Two quick clicks at two places are no double click.
        m_Stage.Click(90, 115);
        m_Stage.Click(6, 115);
        m_Stage.Send(InputEvent.Typed("y"));
        Assert.Equal("yx ab", m_Field.Text);
    }

    [Fact]
    public void ThePointerPlacesTheCaretAndALongTextKeepsItInSight()
    {
        m_Field.Text = "一二三四五六七八九十";
        m_Field.Focus();
        m_Stage.Send(InputEvent.KeyDown(Key.End));
        Rect caret = m_Stage.Loop.Input.TextCaret!.Value;
        // Ten characters of size 20 take about 200 units and the text component is 90 wide, from 5
        // to 95, so the view must scroll to keep the caret near its right edge.
        Assert.InRange(caret.X, 80, 95);

        // The end is in sight now, so a press at the left meets the middle; a drag selects.
        m_Stage.Press(30, 115);
        m_Stage.Move(90, 115);
        m_Stage.Release(90, 115);
        m_Stage.Send(InputEvent.Typed("…"));
        // The view is scrolled by about 110, so x 30 falls near the seventh character and x 90
        // near the last. The optional characters allow for either side of the one that is hit.
        Assert.Matches("^一二三四五六七?…十?$", m_Field.Text);
        m_Stage.Send(InputEvent.KeyDown(Key.Home));
        Assert.InRange(m_Stage.Loop.Input.TextCaret!.Value.X, 4, 6);

        // A text that is seen from its start stays so when it is pressed.
        m_Stage.Click(10, 10);
        // The text begins at 5, so 27 lies just past the first character, and "!" goes in behind
        // it.
        m_Stage.Click(27, 115);
        m_Stage.Send(InputEvent.Typed("!"));
        Assert.StartsWith("一!二", m_Field.Text);
        Assert.False(m_Field.Placeholder!.Enabled);
    }
}
