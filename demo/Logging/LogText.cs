using Engine;
using Engine.Ui;

namespace Demo;

/// <summary>
/// The label at the top left of a log view's content. It lays out only the lines in view, and moves down to where they
/// stand: shaping a thousand new lines would take several frames.
/// </summary>
public sealed class LogText : RichText
{
    private string m_Whole = "";
    private (int First, int Count)? m_InView;

    public override string Text
    {
        get => m_Whole;
        set
        {
            m_Whole = value;
            m_InView = null;
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();

        // After the UI's own step, in which the scroll view settles.
        Loop.Attach(LoopPhase.Layout, FollowView);
    }

    protected override void OnDisable()
    {
        Loop.Detach(LoopPhase.Layout, FollowView);
        base.OnDisable();
    }

    private void FollowView()
    {
        var content = (UiTransform)Transform.Parent!;
        Rect view = ((UiTransform)content.Parent!).Rect;
        float above = content.LocalPosition.Y + content.Rect.YMax - view.YMax;
        int first = Math.Max(0, (int)(above / ScreenLoger.LineHeight));
        int count = (int)(view.Height / ScreenLoger.LineHeight) + 2;
        if (m_InView == (first, count))
        {
            return;
        }

        m_InView = (first, count);
        int start = SkipLines(0, first);
        base.Text = m_Whole[start..SkipLines(start, count)];
        UiTransform.AnchoredPosition = UiTransform.AnchoredPosition with { Y = -first * ScreenLoger.LineHeight };
    }

    private int SkipLines(int place, int lines)
    {
        for (; lines > 0 && place < m_Whole.Length; lines--)
        {
            int end = m_Whole.IndexOf('\n', place);
            place = end < 0 ? m_Whole.Length : end + 1;
        }

        return place;
    }
}
