using Engine;
using Engine.Ui;

namespace CustomUi;

public class HorizontalTabGroup : LayoutTabGroup
{
    [Stored]
    private HorizontalLayoutGroup? m_HorizontalLayoutGroup;

    [Stored]
    private ContentSizeFitter? m_ContentSizeFitter;

    public HorizontalLayoutGroup? horizontalLayoutGroup { get => m_HorizontalLayoutGroup; set => m_HorizontalLayoutGroup = value; }

    public ContentSizeFitter? contentSizeFitter { get => m_ContentSizeFitter; set => m_ContentSizeFitter = value; }

    protected override LayoutDirection direction => LayoutDirection.Horizontal;
}
