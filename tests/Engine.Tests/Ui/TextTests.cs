/*
 * Checks how labels break, place and draw text, and how rich text finds its links, on a UiStage
 * without a window. The layout is mostly read back through the caret: the Y of CaretAt tells which
 * line a character is on, and its YMax how high that line reaches. Only the test for missing
 * glyphs paints and counts pixels.
 */
using System.Numerics;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class TextTests
{
    [Theory]
    // Closing marks stay with what they close, opening ones with what they open, and words and numbers stay whole.
    [InlineData("一二三四五，六七", 5, "一二三四|五，六七")]
    [InlineData("一二三四（五）六", 5, "一二三四|（五）六")]
    [InlineData("一二三 golden 四", 5, "一二三 |golden 四")]
    [InlineData("一二三四12345六", 5, "一二三四|12345六")]
    [InlineData("一\n\n二三", 5, "一||二三")]
    public void ChineseBreaksWhereAReaderExpectsIt(string text, int width, string expected)
    {
        using var stage = new UiStage();
        // At a font size of 10 a Chinese character is 10 units wide, so width is the number of
        // characters that fit in a line. In the first case five would fit, but the comma may not
        // start a line, so 五 goes down with it.
        Text label = stage.Add<Text>("label", new Rect(0, 0, width * 10, 100));
        (label.FontSize, label.Text) = (10, text);

        var lines = new List<string>();
        // NaN is unequal to any number, so the first character opens a line before lines[^1] is
        // used.
        float last = float.NaN;
        for (int i = 0; i < text.Length; i++)
        {
            float line = label.CaretAt(i).Y;
            if (line != last)
            {
                lines.Add("");
                last = line;
            }

            // A newline's caret is on the line that it ends, so an empty line is opened by its own
            // newline and stays empty.
            lines[^1] += text[i] == '\n' ? "" : text[i];
        }

        Assert.Equal(expected, string.Join('|', lines));
    }

    [Theory]
    [InlineData("一行", 14, 8)]
    [InlineData("一行\n两行", 14, 0)]
    [InlineData("一行", 40, 0)]
    public void ALineThatIsTooHighSticksOutOnBothSides(string text, float height, float above)
    {
        using var stage = new UiStage();
        Text label = stage.Add<Text>("label", new Rect(0, 0, 100, height));
        (label.FontSize, label.Text) = (20, text);
        // Y grows upwards, so this is how far the line reaches over the top of the box. A line
        // about 30 high has 16 too much for a box of 14, and half of that, 8, shows above. Two
        // lines, or one that fits, begin at the top instead.
        Assert.Equal(above, label.CaretAt(0).YMax - height, 1.5f);
    }

    [Fact]
    public void LinksAreFoundWhereTheyAreSeen()
    {
        using var stage = new UiStage();
        RichText label = stage.Add<RichText>("label", new Rect(0, 100, 200, 100));
        (label.FontSize, label.Text) = (20, "a<5 <b>粗</b> <link=\"cache\">清理\n缓存</link>, <link=next>下一个</link> </i><size=x>");
        stage.Frame();

        Assert.Equal("a<5 粗 清理\n缓存, 下一个 </i><size=x>", label.ShownText);
        Assert.Equal([("cache", "清理\n缓存"), ("next", "下一个")], label.Links.Select(l => (l.Id, l.Text)));
        // IdStart counts in the raw text, not in the shown one, and leaves out the quotes around
        // an id.
        Assert.All(label.Links, l => Assert.Equal(l.Id, label.Text.Substring(l.IdStart, l.IdLength)));

        // FindLink gives an index into Links, or -1. 清 and 存 are on different lines but belong to
        // the same link.
        Assert.Equal([-1, 0, -1, 0, -1, 1], new[] { "粗", "清", "a", "存", ",", "下" }.Select(c => label.FindLink(MiddleOf(c))));
        Assert.Equal([-1, -1], [label.FindLink(new Vector2(199, 190)), label.FindLink(new Vector2(5, 105))]);

        Vector2 MiddleOf(string character)
        {
            int index = label.ShownText.IndexOf(character, StringComparison.Ordinal);
            Rect before = label.CaretAt(index);
            // The caret stands at the left edge of its character, so 4 units further is inside it.
            // FindLink takes screen positions, hence the conversion.
            return label.UiTransform.ToScreen(new Vector2(before.X + 4, before.Center.Y));
        }
    }

    [Fact]
    public void ALongLogShapesOnlyItsNewLines()
    {
        using var stage = new UiStage();
        Text label = stage.Add<Text>("log", new Rect(0, 0, 200, 200));
        string[] lines = [.. Enumerable.Range(0, 1001).Select(i => $"第{i}行")];
        label.Text = string.Join('\n', lines);
        Paragraph[] before = [.. label.Layout.Paragraphs.Select(p => p.Paragraph)];

        // 1000 lines stay but move up one place, so their paragraphs have to be matched by content
        // and not by index.
        label.Text = string.Join('\n', lines[1..]) + "\n新的一行";
        Paragraph[] after = [.. label.Layout.Paragraphs.Select(p => p.Paragraph)];
        Assert.Equal(before[1..], after[..^1]);
    }

    [Theory]
    [InlineData("", false)]
    [InlineData("\t\u0001", false)]
    [InlineData("龘", true)]
    [InlineData("\uD83D", true)]
    [InlineData("👨‍👩‍👧", true)]
    [InlineData("\uFFFF", true)]
    [InlineData("مرحبا", true)]
    public void CharactersWithoutAGlyphAreSeenAsABox(string text, bool isSeen)
    {
        using var stage = new UiStage();
        Text label = stage.Add<Text>("label", new Rect(0, 0, 200, 40));
        (label.FontSize, label.Color, label.Text) = (20, Color.Black, text);
        stage.Frame();
        stage.Paint();
        Assert.True(label.PreferredSize(Axis.Vertical) >= 20);
        Assert.Equal(isSeen, stage.Covered(new Rect(0, 0, 200, 40), "#ffffff") > 0);
    }
}
