using System.Globalization;
using Engine;
using Engine.Ui;

namespace CustomUi;

/// <summary>A row or column of tabs made from one template, of which one is selected.</summary>
public abstract partial class LayoutTabGroup : Component
{
    [Stored]
    private CustomScrollRect? m_ScrollRect;

    [Stored]
    private UiTransform? m_Content;

    [Stored]
    private UiTransform? m_TabButton;

    private int m_currentIndex = -1;
    private TabItemPool? m_tabItemPool;
    private readonly List<TabItem> m_usingTabItems = [];
    private SelecteTabEvent? m_OnTabChange;
    private RefreshTabEvent? m_OnTabRefresh;
    private bool m_bIsBuilding;

    public enum LayoutDirection : byte
    {
        Horizontal = 0,
        Vertical = 1,
        Grid = 2,
    }

    public CustomScrollRect? scrollRect { get => m_ScrollRect; set => m_ScrollRect = value; }

    /// <summary>The parent of the tabs, which arranges them.</summary>
    public UiTransform? content { get => m_Content; set => m_Content = value; }

    /// <summary>The template. A label below it that is named "TextName" gets the tab's number.</summary>
    public UiTransform? tabButton { get => m_TabButton; set => m_TabButton = value; }

    public SelecteTabEvent onTabChange => m_OnTabChange ??= new();

    /// <summary>Asks for a tab to be drawn: when it is built, and when it gets or loses the selection.</summary>
    public RefreshTabEvent onTabRefresh => m_OnTabRefresh ??= new();

    protected abstract LayoutDirection direction { get; }

    /// <summary>Replaces all tabs. A default out of range selects none.</summary>
    public void RebuildTabs(int count, int defaultSelection = -1)
    {
        if (m_bIsBuilding)
        {
            EngineConsole.Error($"[LayoutTabGroup] {Name}触发了 BuildAllTabs 的递归调用.");
            return;
        }

        if (SetUpPool() is not { } pool)
        {
            EngineConsole.Error($"[LayoutTabGroup] RebuildTabs fail. {Name} has no tabButton or no content.");
            return;
        }

        m_bIsBuilding = true;
        try
        {
            Clear();

            // A listener may destroy the group.
            for (int index = 0; index < count && !IsDestroyed; index++)
            {
                TabItem tab = pool.Get($"Tab_{index}");
                m_usingTabItems.Add(tab);
                RefreshOneTab(index, tab);
            }

            if (HasTab(defaultSelection) && !IsDestroyed)
            {
                ChangeTab(defaultSelection);
            }
        }
        finally
        {
            m_bIsBuilding = false;
        }
    }

    /// <summary>False when the tab is selected already, is hidden, or doesn't exist.</summary>
    public bool ChangeTab(int tabIndex) => DoChangeTab(tabIndex, notify: true);

    /// <summary>The two tabs are still drawn anew.</summary>
    public bool ChangeTabWithoutNotify(int tabIndex) => DoChangeTab(tabIndex, notify: false);

    /// <summary>The selected tab can't be hidden.</summary>
    public bool SetTabActive(int index, bool active)
    {
        if (GetTabRect(index) is not { } tab)
        {
            EngineConsole.Error($"[LayoutTabGroup] SetTabActive fail. The index is out of range. index={index}");
            return false;
        }

        if (index == m_currentIndex && !active)
        {
            EngineConsole.Error("[LayoutTabGroup] SetTabActive fail. 当前页签处于选中状态，无法隐藏");
            return false;
        }

        tab.Owner.SetActive(active);
        return true;
    }

    public int GetTotalTabCount() => m_usingTabItems.Count;

    public int GetActiveTabCount() => m_usingTabItems.Count(IsShown);

    /// <summary>The selected tab's place among those that aren't hidden; 0 when none is selected.</summary>
    public int GetActiveIndex() => m_usingTabItems.Take(m_currentIndex).Count(IsShown);

    /// <summary>-1 for none.</summary>
    public int GetCurrentTabIndex() => m_currentIndex;

    public UiTransform? GetTabRect(int iIndex) => HasTab(iIndex) ? m_usingTabItems[iIndex].rect : null;

    public UiTransform? GetCurrentTabRect() => GetTabRect(m_currentIndex);

    protected override void OnCreate() => SetUpPool();

    protected override void OnDestroy()
    {
        m_tabItemPool?.Dispose();
        m_OnTabChange?.RemoveAllListeners();
        m_OnTabRefresh?.RemoveAllListeners();
        base.OnDestroy();
    }

    private static bool IsShown(TabItem tab) => tab.rect.Owner.ActiveSelf;

    private bool HasTab(int index) => index >= 0 && index < m_usingTabItems.Count;

    /// <summary>A group that is put together in code gets its references only after its creation.</summary>
    private TabItemPool? SetUpPool()
    {
        if (m_tabItemPool == null && m_TabButton.IsAlive() && m_Content.IsAlive())
        {
            m_tabItemPool = new TabItemPool();
            m_tabItemPool.Init(m_TabButton, m_Content, initSize: 2);
        }

        return m_tabItemPool;
    }

    private void Clear()
    {
        m_usingTabItems.ForEach(m_tabItemPool!.Release);
        m_usingTabItems.Clear();
        m_currentIndex = -1;
    }

    private void RefreshOneTab(int index, TabItem tab)
    {
        if (tab.text.IsAlive())
        {
            tab.text.Text = index.ToString(CultureInfo.InvariantCulture);
        }

        tab.button?.OnClick.RemoveAllListeners();
        tab.button?.OnClick.AddListener(() => OnTabClicked(index));
        RaiseRefresh(index, selected: false);
    }

    private void OnTabClicked(int index)
    {
        if (!m_bIsBuilding)
        {
            EngineConsole.Info($"[LayoutTabGroup] OnTabValueChanged, index={index}");
            ChangeTab(index);
        }
    }

    private bool DoChangeTab(int tabIndex, bool notify)
    {
        if (tabIndex == m_currentIndex)
        {
            return false;
        }

        if (!HasTab(tabIndex))
        {
            EngineConsole.Error($"[LayoutTabGroup] Change error. The tabIndex is invalid. tabIndex={tabIndex}");
            return false;
        }

        if (!IsShown(m_usingTabItems[tabIndex]))
        {
            EngineConsole.Error($"[LayoutTabGroup] Change error. 当前页签处于隐藏状态. tabIndex={tabIndex}");
            return false;
        }

        // A listener may change the selection again, so it is read anew at each step.
        int previous = m_currentIndex;
        m_currentIndex = tabIndex;
        RaiseRefresh(previous, selected: false);
        RaiseRefresh(m_currentIndex, selected: true);

        // Nothing has failed: the error level is deliberate, and part of this widget's contract.
        EngineConsole.Error($"[LayoutTabGroup] DoChangeTab, m_CurrTabIndex={m_currentIndex}, prevTabIndex={previous}");
        if (notify)
        {
            m_OnTabChange?.Invoke(m_currentIndex, previous);
        }

        return true;
    }

    private void RaiseRefresh(int index, bool selected)
    {
        if (GetTabRect(index) is { } tab)
        {
            m_OnTabRefresh?.Invoke(index, tab, selected);
        }
    }

    /// <summary>Gets the selected index and the one before, which is -1 for none.</summary>
    public class SelecteTabEvent : EngineEvent<int, int>;

    /// <summary>Gets a tab's index, its rectangle, and whether it is selected.</summary>
    public class RefreshTabEvent : EngineEvent<int, UiTransform, bool>;
}
