using Engine;
using Engine.Ui;

namespace CustomUi;

public class VerticalTabGroup : LayoutTabGroup
{
    [Stored]
    private VerticalLayoutGroup? m_VerticalLayoutGroup;

    [Stored]
    private ContentSizeFitter? m_ContentSizeFitter;

    public VerticalLayoutGroup? verticalLayoutGroup { get => m_VerticalLayoutGroup; set => m_VerticalLayoutGroup = value; }

    public ContentSizeFitter? contentSizeFitter { get => m_ContentSizeFitter; set => m_ContentSizeFitter = value; }

    protected override LayoutDirection direction => LayoutDirection.Vertical;
}
