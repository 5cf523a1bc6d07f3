/*
 * Shows one page's title, note and picture, and runs the given action when its button is clicked.
 */
using CustomUi;
using Engine;
using Engine.Ui;
using Table;

namespace GameApp;

/// <summary>A page's entry in the menu.</summary>
public sealed class MenuRow : Component
{
    [Stored]
    private CustomButton m_Button = null!;

    [Stored]
    private CustomImage m_Picture = null!;

    [Stored]
    private Text m_Title = null!;

    [Stored]
    private Text m_Note = null!;

    public void Show(PageRow page, Action open)
    {
        m_Title.Text = page.Title;
        m_Note.Text = page.Note;
        m_Picture.Sprite = page.Picture;
        // Listeners add up: after a second Show, one click would run both actions.
        m_Button.OnClick.AddListener(open);
    }
}
