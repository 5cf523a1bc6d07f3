/*
 * Fills the menu once, when it starts: the greeting, the version, the links and one row per page.
 * The tables and the account must be loaded by then. A click on a row passes this page's own
 * object to Pages.Open, which hides it while the other page is shown.
 */
using CustomUi;
using Engine;
using Engine.Ui;
using GameLogic;
using Table;

namespace GameApp;

/// <summary>The game's first page: who plays, what is new, and where to go.</summary>
public sealed class MenuPage : Component
{
    [Stored]
    private Text m_Greeting = null!;

    [Stored]
    private Text m_Version = null!;

    /// <summary>The first row; the others are its copies.</summary>
    [Stored]
    private MenuRow m_Row = null!;

    [Stored]
    private TMPLinkClickHandler m_Links = null!;

    protected override void OnStart()
    {
        m_Greeting.Text = string.Format(UIUtil.Lang("greeting"), GameMain.Instance.Self.Name);
        m_Version.Text = string.Format(UIUtil.Lang("version"), GameConfig.Instance!.GameResVersion);
        m_Links.OnLinkClick!.AddListener(link => Follow(link.Id).Forget());

        // With 5 pages, four copies join the first row, so rows and pages pair up by position.
        MenuRow[] rows =
            [m_Row, .. GameTables.Pages.Skip(1).Select(_ => m_Row.Owner.Clone(m_Row.Transform.Parent).GetComponent<MenuRow>()!)];
        foreach ((MenuRow row, PageRow page) in rows.Zip(GameTables.Pages))
        {
            row.Show(page, () => Pages.Open(page.Scene, Owner).Forget());
        }
    }

    /// <summary>
    /// Any link but "share" asks to leave, and the app exits only if Publisher.Exit returns true.
    /// </summary>
    private static async Task Follow(string link)
    {
        if (link == "share")
        {
            await Publisher.Share(
                new QXSDKHelper.QXSDKShareContent { Title = UIUtil.Lang("share.title"), Desc = UIUtil.Lang("share.text") });
        }
        else if (await Publisher.Exit())
        {
            AppExit.Request();
        }
    }
}
