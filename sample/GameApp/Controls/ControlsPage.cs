using CustomUi;
using Engine;
using Engine.Ui;
using VariableBinding;

namespace GameApp;

/// <summary>Three tabs: friends to leaf through, a name card made with every control of the factory, and one that can be hidden.</summary>
[Requires(typeof(VariableBinder))]
public sealed class ControlsPage : Component, IBindableClass
{
    private const int CardIndex = 1;
    private const int SecretIndex = 2;

    [Stored]
    private Friend[] m_Friends = [];

    [BindableField]
    private UiTransform m_TabsSlot = null!;

    /// <summary>Its children are what the tabs show, in their order.</summary>
    [BindableField]
    private UiTransform m_Sheets = null!;

    [BindableField]
    private CustomButton m_HideSecret = null!;

    [BindableField]
    private CarouselKeys m_CarouselKeys = null!;

    private LayoutTabGroup m_Tabs = null!;

    protected override void OnStart()
    {
        Bind(this);

        // Controls are set up when they are first active, which would undo what is set here.
        foreach (Transform sheet in m_Sheets.Children)
        {
            sheet.Owner.SetActive(true);
        }

        ControlKit kit = Bind(new ControlKit());
        CardSheet card = Bind(new CardSheet());
        card.Build(kit);
        Bind(new FriendsSheet(m_Friends)).Build(card.Show);

        m_Tabs = kit.Tabs(m_TabsSlot, "controls.tabs", ShowSheet);
        card.SecretToggle.OnValueChanged.AddListener(isOn => m_Tabs.SetTabActive(SecretIndex, isOn));
        ControlKit.AllowKeys(m_HideSecret);
        m_HideSecret.OnClick.AddListener(() =>
        {
            // The selected tab can't be hidden.
            m_Tabs.ChangeTab(CardIndex);
            card.SecretToggle.IsOn = false;
        });
    }

    // Keys always have somewhere to start from.
    protected override void OnLateFrame()
    {
        if (Loop.Ui.Selection.Selected == null)
        {
            Loop.Ui.Selection.Select(m_CarouselKeys.IsActiveAndEnabled ? m_CarouselKeys.Owner : m_Tabs.GetCurrentTabRect()?.Owner);
        }
    }

    private T Bind<T>(T target) where T : IBindableClass
    {
        Owner.GetVariableBinder()!.BindDataTo(target);
        return target;
    }

    private void ShowSheet(int index)
    {
        for (int i = 0; i < m_Sheets.Children.Count; i++)
        {
            m_Sheets.Children[i].Owner.SetActive(i == index);
        }
    }
}
