/*
 * Checks how rows and columns place and size their children. Each test builds a layout group on
 * its own UiStage, runs a frame so that the layout is worked out, and reads sizes and offsets from
 * the transforms. Changes such as hiding a child show only after another frame. Widths are exact
 * numbers, while heights of text are measured against the height of a single line.
 */
using System.Numerics;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class LayoutTests
{
    [Fact]
    public void AColumnOfMessagesIsAsHighAsItsWrappedText()
    {
        using var stage = new UiStage();
        VerticalLayoutGroup column = stage.Add<VerticalLayoutGroup>("column", new Rect(0, 0, 100, 10));
        (column.Padding, column.Spacing, column.ControlsWidth, column.ControlsHeight, column.ExpandsHeight) =
            (new Vector4(5, 6, 7, 8), 4, true, true, false);
        // Makes the column take the height its content asks for, in place of the 10 it was created
        // with.
        column.Owner.AddComponent<ContentSizeFitter>().VerticalFit = SizeFit.PreferredSize;
        Text[] messages = [.. new[] { "短", "这是一条需要换行的长消息" }.Select((text, i) =>
        {
            Text message = stage.Add<Text>($"{i}", default, column);
            (message.Text, message.FontSize) = (text, 20);
            return message;
        })];
        stage.Frame();

        float line = messages[0].UiTransform.Size.Y;
        // The padding takes 5 and 7 from the width of 100, which leaves 88. Four characters of
        // size 20 fit into that, so the twelve of the second message need three lines.
        Assert.Equal((88, 3 * line), (messages[1].UiTransform.Size.X, messages[1].UiTransform.Size.Y), Tolerance);
        // Padding of 8 and 6 encloses one line, the spacing of 4, and three lines.
        Assert.Equal(8 + line + 4 + (3 * line) + 6, ((UiTransform)column.Transform).Size.Y, 0.01f);

        // A hidden one leaves no gap.
        messages[0].Owner.SetActive(false);
        stage.Frame();
        Assert.Equal(8 + (3 * line) + 6, ((UiTransform)column.Transform).Size.Y, 0.01f);
    }

    [Theory]
    // Three children 10, 20 and 30 wide in a row of 100: where they begin, and how wide they are.
    [InlineData(false, false, TextAlign.UpperLeft, "0:10 15:20 40:30")]
    [InlineData(false, false, TextAlign.UpperRight, "30:10 45:20 70:30")]
    [InlineData(false, true, TextAlign.UpperLeft, "0:10 25:20 60:30")]
    [InlineData(true, true, TextAlign.UpperLeft, "0:20 25:30 60:40")]
    public void ARowSharesItsRoomOut(bool controls, bool expands, TextAlign alignment, string expected)
    {
        using var stage = new UiStage();
        HorizontalLayoutGroup row = stage.Add<HorizontalLayoutGroup>("row", new Rect(0, 0, 100, 20));
        (row.Spacing, row.ControlsWidth, row.ExpandsWidth, row.ChildAlignment) = (5, controls, expands, alignment);
        LayoutHint[] children = [.. new[] { 10, 20, 30 }.Select(width =>
        {
            LayoutHint child = stage.Add<LayoutHint>("child", new Rect(0, 0, width, 20), row);
            // The preferred width equals the width of the rectangle, so a case gives the same
            // start whether the row sets the widths or leaves them alone.
            child.Preferred = new Vector2(width, 20);
            return child;
        })];
        stage.Frame();

        // The children need 10 + 20 + 30 and two gaps of 5, which is 70, so 30 is left over.
        // Aligned right, the row starts at 30. Expanding gives each child 10 more room: the slots
        // are 20, 30 and 40 wide and start at 0, 25 and 60. The children fill them only if the row
        // controls their width.
        Assert.Equal(expected, string.Join(' ', children.Select(c => (UiTransform)c.Transform).Select(t => $"{t.OffsetMin.X}:{t.Size.X}")));
    }

    [Fact]
    public void ARowClosesUpWhenAnEmptyChildIsHiddenOrDestroyed()
    {
        using var stage = new UiStage();
        HorizontalLayoutGroup row = stage.Add<HorizontalLayoutGroup>("row", new Rect(0, 0, 100, 20));
        (row.ControlsWidth, row.ExpandsWidth) = (false, false);
        // Bare transforms without any graphic or hint, which must still take up room and be
        // noticed when they go.
        UiTransform[] spaces = [.. Enumerable.Range(0, 3).Select(i => stage.Add<UiTransform>($"{i}", new Rect(0, 0, 10, 20), row))];
        stage.Frame();
        Assert.Equal(20, spaces[2].OffsetMin.X);

        spaces[0].Owner.SetActive(false);
        stage.Frame();
        Assert.Equal(10, spaces[2].OffsetMin.X);

        spaces[1].Owner.DestroyNow();
        stage.Frame();
        Assert.Equal(0, spaces[2].OffsetMin.X);
    }

    [Fact]
    public void ALongTextGivesWayToItsNeighbour()
    {
        using var stage = new UiStage();
        HorizontalLayoutGroup row = stage.Add<HorizontalLayoutGroup>("row", new Rect(0, 0, 100, 60));
        (row.ControlsWidth, row.ControlsHeight) = (true, true);
        LayoutHint picture = stage.Add<LayoutHint>("picture", default, row);
        picture.Preferred = new Vector2(30, 30);
        Text text = stage.Add<Text>("text", default, row);
        (text.Text, text.FontSize) = ("一条很长很长的消息", 20);
        stage.Frame();

        Assert.Equal((30, 70), (((UiTransform)picture.Transform).Size.X, text.UiTransform.Size.X));
        // The picture keeps its 30 and the text gets the other 70. That holds three characters of
        // size 20, so nine characters make three lines.
        Assert.Equal(3, text.Layout.Paragraphs[0].Paragraph.LineCount);
    }

    /// <summary>
    /// Handed to Assert.Equal as the comparer, since sums of floats need not match to the last bit.
    /// </summary>
    private static bool Tolerance((float X, float Y) a, (float X, float Y) b) =>
        MathF.Abs(a.X - b.X) < 0.01f && MathF.Abs(a.Y - b.Y) < 0.01f;
}
