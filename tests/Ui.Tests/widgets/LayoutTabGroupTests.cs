/*
 * Builds a tab group from scene text and checks which callbacks, return values and console lines
 * its calls give, and in which order. The constructor makes both listeners write into the log that
 * also catches console output, so a test compares callbacks and messages as one sequence. Take
 * hands over what has gathered since the last Take, so a step that should stay out of the next
 * comparison needs its own Take.
 */
using System.Numerics;
using CustomUi;
using Engine;
using Engine.Tests.Ui;
using Engine.Ui;

namespace Ui.Tests.widgets;

public sealed class LayoutTabGroupTests : IDisposable
{
    /// <summary>
    /// The group is its own content ("."), so the template lies among the tabs as a sibling. Its
    /// scale of 3 is there to be seen: a tab that kept it would fail the check for scale one.
    /// </summary>
    private const string Scene = """
        { "objects": [ { "name": "Tabs", "components": [
            { "type": "UiTransform", "sizeDelta": [200, 200] }, { "type": "VerticalLayoutGroup", "expandsHeight": false },
            { "type": "VerticalTabGroup", "m_Content": ".", "m_TabButton": "./Template" } ],
          "children": [ { "name": "Template", "components": [
              { "type": "UiTransform", "sizeDelta": [200, 40], "scale": [3, 3, 3] },
              { "type": "CustomImage" }, { "type": "CustomButton" } ],
            "children": [ { "name": "TextName", "components": [ { "type": "CustomText", "raycastTarget": false } ] } ] } ] } ] }
        """;

    private readonly UiStage m_Stage = new();
    private readonly ConsoleLog m_Log = new();
    private readonly LayoutTabGroup m_Tabs;

    public LayoutTabGroupTests()
    {
        m_Tabs = SceneFile.Parse(Scene, "tabs").Build(m_Stage.Loop.World, m_Stage.Canvas.Transform)[0].GetComponent<LayoutTabGroup>()!;
        // Index and name are both logged, so a tab drawn under the wrong name or in the wrong
        // place shows up.
        m_Tabs.onTabRefresh.AddListener((index, tab, selected) => m_Log.Add($"draw {index} {tab.Name}{(selected ? " selected" : "")}"));
        m_Tabs.onTabChange.AddListener((current, previous) => m_Log.Add($"change {previous} to {current}"));
    }

    public void Dispose()
    {
        m_Log.Dispose();
        m_Stage.Dispose();
    }

    [Fact]
    public void TellsEachStepOfABuildAndOfAChangeInOrder()
    {
        // Two tabs have the indexes 0 and 1, so a default of 2 selects nothing and no change is
        // told.
        m_Tabs.RebuildTabs(2, defaultSelection: 2);
        Assert.Equal(["draw 0 Tab_0", "draw 1 Tab_1"], m_Log.Take());
        // Without a selection GetActiveIndex still gives 0. Only the -1 of GetCurrentTabIndex
        // tells that nothing is selected.
        Assert.Equal((-1, 0, null), (m_Tabs.GetCurrentTabIndex(), m_Tabs.GetActiveIndex(), m_Tabs.GetCurrentTabRect()));

        m_Tabs.RebuildTabs(3, defaultSelection: 1);
        // All tabs are drawn unselected first. Then the default one is drawn again as selected,
        // and the change is told last, from -1 because a rebuild forgets the earlier selection.
        Assert.Equal(
            ["draw 0 Tab_0", "draw 1 Tab_1", "draw 2 Tab_2", "draw 1 Tab_1 selected", Changed(1, -1), "change -1 to 1"], m_Log.Take());
        Assert.Equal(["0", "1", "2"], m_Tabs.Owner.GetComponentsInChildren<CustomText>().Select(t => t.Text));

        // The click lands on the third tab. Its button adds an Info line that a change by code
        // doesn't give, and the old tab is redrawn before the new one.
        m_Stage.Click(100, 100);
        Assert.Equal(
            ["Info: [LayoutTabGroup] OnTabValueChanged, index=2", "draw 1 Tab_1", "draw 2 Tab_2 selected", Changed(2, 1), "change 1 to 2"],
            m_Log.Take());

        // The elements run from left to right. The silent change redraws both tabs but leaves out
        // onTabChange; ChangeTab(0) then returns false and logs nothing, because tab 0 is already
        // the current one.
        Assert.Equal([true, false], [m_Tabs.ChangeTabWithoutNotify(0), m_Tabs.ChangeTab(0)]);
        Assert.Equal(["draw 2 Tab_2", "draw 0 Tab_0 selected", Changed(0, 2)], m_Log.Take());
    }

    [Fact]
    public void AHiddenTabIsNotSelectedAndTheSelectedOneNotHidden()
    {
        m_Tabs.RebuildTabs(4, defaultSelection: 3);
        m_Log.Take();
        // Tab 3 is visible already: setting the state a tab has still counts as success.
        Assert.Equal([true, true, true], [m_Tabs.SetTabActive(0, false), m_Tabs.SetTabActive(1, false), m_Tabs.SetTabActive(3, true)]);
        // With 0 and 1 hidden, tabs 2 and 3 remain. GetActiveIndex counts visible tabs only, so
        // tab 3 is at 1 there while its own index stays 3.
        Assert.Equal(
            (4, 2, 1, 3),
            (m_Tabs.GetTotalTabCount(), m_Tabs.GetActiveTabCount(), m_Tabs.GetActiveIndex(), m_Tabs.GetCurrentTabIndex()));

        // Each refused call writes one error, in this order: two indexes outside 0 to 3, a hidden
        // tab, an index out of range, and hiding the selected tab.
        bool[] results =
            [m_Tabs.ChangeTab(-1), m_Tabs.ChangeTab(4), m_Tabs.ChangeTab(1), m_Tabs.SetTabActive(4, true), m_Tabs.SetTabActive(3, false)];
        Assert.DoesNotContain(true, results);
        Assert.Equal(
            [
                "Error: [LayoutTabGroup] Change error. The tabIndex is invalid. tabIndex=-1",
                "Error: [LayoutTabGroup] Change error. The tabIndex is invalid. tabIndex=4",
                "Error: [LayoutTabGroup] Change error. 当前页签处于隐藏状态. tabIndex=1",
                "Error: [LayoutTabGroup] SetTabActive fail. The index is out of range. index=4",
                "Error: [LayoutTabGroup] SetTabActive fail. 当前页签处于选中状态，无法隐藏",
            ],
            m_Log.Take());
    }

    [Fact]
    public void TabsAreParkedWithoutListenersAndTheLastParkedComesBackFirst()
    {
        // Before the first build the content already has three inactive children: the template and
        // two parked tabs.
        Assert.Equal([false, false, false], m_Tabs.Transform.Children.Select(t => t.Owner.ActiveSelf));
        m_Tabs.RebuildTabs(5);
        // The transforms are kept to follow each object through parking and reuse, whatever its
        // name becomes.
        UiTransform[] first = [.. Enumerable.Range(0, 5).Select(i => m_Tabs.GetTabRect(i)!)];
        Assert.All(first, tab => Assert.Equal(Vector3.One, tab.LocalScale));

        m_Tabs.RebuildTabs(2);
        // The five are parked in order and taken back from the end: first[4] becomes Tab_0 and
        // first[3] Tab_1, while the other three stay parked under the name "-".
        Assert.Equal(["-", "-", "-", "Tab_1", "Tab_0"], first.Select(t => t.Name));
        // Reused tabs also move behind their siblings, in tab order, since the layout follows the
        // order of the children.
        Assert.Equal([first[4], first[3]], m_Tabs.Transform.Children.TakeLast(2));
        Assert.All(first[..3], tab => Assert.False(tab.Owner.ActiveSelf || tab.GetComponent<Button>()!.OnClick.HasListeners));

        // One destroyed tab is in use and one is parked. Three of the five survive, so the rebuild
        // has to make two: five tabs and the template are six children.
        first[4].Owner.DestroyNow();
        first[1].Owner.DestroyNow();
        m_Tabs.RebuildTabs(5);
        Assert.Equal((5, 6), (m_Tabs.GetActiveTabCount(), m_Tabs.Transform.Children.Count));
    }

    [Fact]
    public void ListenersThatThrowOrCallBackInDoNotStopABuild()
    {
        // This runs after the constructor's listener, so "draw" is logged before the trouble. The
        // inner rebuild is refused with an error, and the click during a build leaves no line at
        // all.
        m_Tabs.onTabRefresh.AddListener((_, tab, _) =>
        {
            m_Tabs.RebuildTabs(9);
            tab.GetComponent<Button>()!.OnClick.Invoke();
            throw new InvalidOperationException("drawing");
        });
        m_Tabs.onTabChange.AddListener((_, _) => throw new InvalidOperationException("changing"));
        string[] trouble = ["Error: [LayoutTabGroup] Tabs触发了 BuildAllTabs 的递归调用.", "Exception: InvalidOperationException: drawing"];

        // The second round shows that the exceptions left no lock on building behind.
        for (int round = 0; round < 2; round++)
        {
            m_Tabs.RebuildTabs(1, defaultSelection: 0);
            Assert.Equal(
                [
                    "draw 0 Tab_0", .. trouble, "draw 0 Tab_0 selected", .. trouble,
                    Changed(0, -1), "change -1 to 0", "Exception: InvalidOperationException: changing",
                ],
                m_Log.Take());
        }
    }

    [Fact]
    public void ABuildThatFailsOrLosesItsGroupEndsCleanly()
    {
        // Two tabs are parked from the start, so only the third needs the destroyed template. That
        // is why building three throws and building two afterwards works.
        m_Tabs.tabButton!.Owner.DestroyNow();
        Assert.Throws<ObjectDisposedException>(() => m_Tabs.RebuildTabs(3));
        m_Log.Take();

        // The group is destroyed while its first tab is being drawn: the second tab is not drawn,
        // nothing is selected, and both events lose their listeners.
        m_Tabs.onTabRefresh.AddListener((_, _, _) => m_Tabs.Owner.DestroyNow());
        m_Tabs.RebuildTabs(2, defaultSelection: 0);
        Assert.Equal(["draw 0 Tab_0"], m_Log.Take());
        Assert.False(m_Tabs.onTabRefresh.HasListeners || m_Tabs.onTabChange.HasListeners);
    }

    [Fact]
    public void AGroupThatGetsItsTemplateAfterItsCreationWorks()
    {
        // A group without a template reports an error and returns; it doesn't throw.
        m_Stage.Add<HorizontalTabGroup>("Bare", default).RebuildTabs(1);
        Assert.Equal(["Error: [LayoutTabGroup] RebuildTabs fail. Bare has no tabButton or no content."], m_Log.Take());

        HorizontalTabGroup built = CustomDefaultControls.CreateHorizontalTabGroup(default).GetComponent<HorizontalTabGroup>()!;
        built.Transform.SetParent(m_Stage.Canvas.Transform, keepWorldPlacement: false);
        built.RebuildTabs(3);
        m_Stage.Click(100, 110);
        // Three tabs, each 120 wide, make the content 360 wide.
        Assert.Equal((2, new Vector2(120, 60), 360), (built.GetCurrentTabIndex(), built.GetCurrentTabRect()!.Size, built.content!.Size.X));
        Assert.False(built.tabButton!.Owner.ActiveSelf);
    }

    /// <summary>
    /// The group writes this line for changes that succeed, so "Error" in the log doesn't by itself
    /// mean a refusal.
    /// </summary>
    private static string Changed(int current, int previous) =>
        $"Error: [LayoutTabGroup] DoChangeTab, m_CurrTabIndex={current}, prevTabIndex={previous}";
}
