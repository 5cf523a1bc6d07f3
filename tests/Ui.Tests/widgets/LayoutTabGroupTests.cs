using System.Numerics;
using CustomUi;
using Engine;
using Engine.Tests.Ui;
using Engine.Ui;

namespace Ui.Tests.widgets;

public sealed class LayoutTabGroupTests : IDisposable
{
    private const string Scene = """
        { "objects": [ { "name": "Tabs", "components": [
            { "type": "UiTransform", "sizeDelta": [200, 200] }, { "type": "VerticalLayoutGroup", "expandsHeight": false },
            { "type": "VerticalTabGroup", "m_Content": ".", "m_TabButton": "./Template" } ],
          "children": [ { "name": "Template", "components": [
              { "type": "UiTransform", "sizeDelta": [200, 40], "scale": [3, 3, 3] },
              { "type": "CustomImage" }, { "type": "CustomButton" } ],
            "children": [ { "name": "TextName", "components": [ { "type": "CustomText", "raycastTarget": false } ] } ] } ] } ] }
        """;

    private readonly UiStage stage = new();
    private readonly ConsoleLog log = new();
    private readonly LayoutTabGroup tabs;

    public LayoutTabGroupTests()
    {
        tabs = SceneFile.Parse(Scene, "tabs").Build(stage.Loop.World, stage.Canvas.Transform)[0].GetComponent<LayoutTabGroup>()!;
        tabs.onTabRefresh.AddListener((index, tab, selected) => log.Add($"draw {index} {tab.Name}{(selected ? " selected" : "")}"));
        tabs.onTabChange.AddListener((current, previous) => log.Add($"change {previous} to {current}"));
    }

    public void Dispose()
    {
        log.Dispose();
        stage.Dispose();
    }

    [Fact]
    public void TellsEachStepOfABuildAndOfAChangeInOrder()
    {
        tabs.RebuildTabs(2, defaultSelection: 2);
        Assert.Equal(["draw 0 Tab_0", "draw 1 Tab_1"], log.Take());
        Assert.Equal((-1, 0, null), (tabs.GetCurrentTabIndex(), tabs.GetActiveIndex(), tabs.GetCurrentTabRect()));

        tabs.RebuildTabs(3, defaultSelection: 1);
        Assert.Equal(
            ["draw 0 Tab_0", "draw 1 Tab_1", "draw 2 Tab_2", "draw 1 Tab_1 selected", Changed(1, -1), "change -1 to 1"], log.Take());
        Assert.Equal(["0", "1", "2"], tabs.Owner.GetComponentsInChildren<CustomText>().Select(t => t.Text));

        stage.Click(100, 100);
        Assert.Equal(
            ["Info: [LayoutTabGroup] OnTabValueChanged, index=2", "draw 1 Tab_1", "draw 2 Tab_2 selected", Changed(2, 1), "change 1 to 2"],
            log.Take());

        Assert.Equal([true, false], [tabs.ChangeTabWithoutNotify(0), tabs.ChangeTab(0)]);
        Assert.Equal(["draw 2 Tab_2", "draw 0 Tab_0 selected", Changed(0, 2)], log.Take());
    }

    [Fact]
    public void AHiddenTabIsNotSelectedAndTheSelectedOneNotHidden()
    {
        tabs.RebuildTabs(4, defaultSelection: 3);
        log.Take();
        Assert.Equal([true, true, true], [tabs.SetTabActive(0, false), tabs.SetTabActive(1, false), tabs.SetTabActive(3, true)]);
        Assert.Equal((4, 2, 1, 3), (tabs.GetTotalTabCount(), tabs.GetActiveTabCount(), tabs.GetActiveIndex(), tabs.GetCurrentTabIndex()));

        bool[] results =
            [tabs.ChangeTab(-1), tabs.ChangeTab(4), tabs.ChangeTab(1), tabs.SetTabActive(4, true), tabs.SetTabActive(3, false)];
        Assert.DoesNotContain(true, results);
        Assert.Equal(
            [
                "Error: [LayoutTabGroup] Change error. The tabIndex is invalid. tabIndex=-1",
                "Error: [LayoutTabGroup] Change error. The tabIndex is invalid. tabIndex=4",
                "Error: [LayoutTabGroup] Change error. 当前页签处于隐藏状态. tabIndex=1",
                "Error: [LayoutTabGroup] SetTabActive fail. The index is out of range. index=4",
                "Error: [LayoutTabGroup] SetTabActive fail. 当前页签处于选中状态，无法隐藏",
            ],
            log.Take());
    }

    [Fact]
    public void TabsAreParkedWithoutListenersAndTheLastParkedComesBackFirst()
    {
        Assert.Equal([false, false, false], tabs.Transform.Children.Select(t => t.Owner.ActiveSelf));
        tabs.RebuildTabs(5);
        UiTransform[] first = [.. Enumerable.Range(0, 5).Select(i => tabs.GetTabRect(i)!)];
        Assert.All(first, tab => Assert.Equal(Vector3.One, tab.LocalScale));

        tabs.RebuildTabs(2);
        Assert.Equal(["-", "-", "-", "Tab_1", "Tab_0"], first.Select(t => t.Name));
        Assert.Equal([first[4], first[3]], tabs.Transform.Children.TakeLast(2));
        Assert.All(first[..3], tab => Assert.False(tab.Owner.ActiveSelf || tab.GetComponent<Button>()!.OnClick.HasListeners));

        first[4].Owner.DestroyNow();
        first[1].Owner.DestroyNow();
        tabs.RebuildTabs(5);
        Assert.Equal((5, 6), (tabs.GetActiveTabCount(), tabs.Transform.Children.Count));
    }

    [Fact]
    public void ListenersThatThrowOrCallBackInDoNotStopABuild()
    {
        tabs.onTabRefresh.AddListener((_, tab, _) =>
        {
            tabs.RebuildTabs(9);
            tab.GetComponent<Button>()!.OnClick.Invoke();
            throw new InvalidOperationException("drawing");
        });
        tabs.onTabChange.AddListener((_, _) => throw new InvalidOperationException("changing"));
        string[] trouble = ["Error: [LayoutTabGroup] Tabs触发了 BuildAllTabs 的递归调用.", "Exception: InvalidOperationException: drawing"];

        for (int round = 0; round < 2; round++)
        {
            tabs.RebuildTabs(1, defaultSelection: 0);
            Assert.Equal(
                [
                    "draw 0 Tab_0", .. trouble, "draw 0 Tab_0 selected", .. trouble,
                    Changed(0, -1), "change -1 to 0", "Exception: InvalidOperationException: changing",
                ],
                log.Take());
        }
    }

    [Fact]
    public void ABuildThatFailsOrLosesItsGroupEndsCleanly()
    {
        tabs.tabButton!.Owner.DestroyNow();
        Assert.Throws<ObjectDisposedException>(() => tabs.RebuildTabs(3));
        log.Take();

        tabs.onTabRefresh.AddListener((_, _, _) => tabs.Owner.DestroyNow());
        tabs.RebuildTabs(2, defaultSelection: 0);
        Assert.Equal(["draw 0 Tab_0"], log.Take());
        Assert.False(tabs.onTabRefresh.HasListeners || tabs.onTabChange.HasListeners);
    }

    [Fact]
    public void AGroupThatGetsItsTemplateAfterItsCreationWorks()
    {
        stage.Add<HorizontalTabGroup>("Bare", default).RebuildTabs(1);
        Assert.Equal(["Error: [LayoutTabGroup] RebuildTabs fail. Bare has no tabButton or no content."], log.Take());

        HorizontalTabGroup built = CustomDefaultControls.CreateHorizontalTabGroup(default).GetComponent<HorizontalTabGroup>()!;
        built.Transform.SetParent(stage.Canvas.Transform, keepWorldPlacement: false);
        built.RebuildTabs(3);
        stage.Click(100, 110);
        Assert.Equal((2, new Vector2(120, 60), 360), (built.GetCurrentTabIndex(), built.GetCurrentTabRect()!.Size, built.content!.Size.X));
        Assert.False(built.tabButton!.Owner.ActiveSelf);
    }

    private static string Changed(int current, int previous) =>
        $"Error: [LayoutTabGroup] DoChangeTab, m_CurrTabIndex={current}, prevTabIndex={previous}";
}
